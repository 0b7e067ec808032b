import { isPage } from './isPage'

/** Longer than any of them takes: the server has forgotten us. */
const patienceMs = 10_000

/** The text of a file that comes with the app, such as "l10n/intl_en.json". */
export async function readAsset(name: string): Promise<string> {
  const answer = await fetch(`/assets/${name}`, { signal: AbortSignal.timeout(patienceMs) })
  // A development server answers with the app where a file is missing.
  if (!answer.ok || (isPage(answer) && !name.endsWith('.html'))) throw new Error(`The app has no file ${name}`)
  return answer.text()
}
