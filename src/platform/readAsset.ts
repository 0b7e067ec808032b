/** Longer than any of them takes: the server has forgotten us. */
const patienceMs = 10_000

/** The text of a file that comes with the app, such as "l10n/intl_en.json". */
export async function readAsset(name: string): Promise<string> {
  const answer = await fetch(`/assets/${name}`, { signal: AbortSignal.timeout(patienceMs) })
  // Development servers answer a missing file with a page.
  if (!answer.ok || answer.headers.get('content-type')?.startsWith('text/html'))
    throw new Error(`The app has no file ${name}`)
  return answer.text()
}
