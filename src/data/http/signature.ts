import { generateMd5 } from '#/base/digests'

export const signedHeaders = [
  'App-Version',
  'Authorization',
  'Device-Id',
  'Model',
  'Platform',
  'Platform-Version',
  'Timestamp',
  'User-Agent',
]

/** Lets the server notice a request that was changed on its way. */
export function signature(url: URL, headers: Headers, body: string, secret: string): string {
  const lines = signedHeaders.map((name) => `${name}:${headers.get(name) ?? ''}\n`)
  return generateMd5(`${url.pathname}${url.search}\n${lines.join('')}\n${body}\n${secret}`)
}

/** What is signed of a form with files: its texts, sorted by name, the last one where a name comes twice. */
export function signedFields(form: FormData): string {
  const fields = new Map([...form].filter((field): field is [string, string] => typeof field[1] === 'string'))
  return [...fields]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([name, value]) => `${name}=${value.replace(/\r\n?|\n/g, '\r\n')}`) // as every browser sends them
    .join('&')
}
