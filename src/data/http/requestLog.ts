import { parseJson } from '#/base/json'
import { log, logError } from '#/base/log'
import { isSecret } from '#/base/scrub'

const longestText = 10_000

/** As indented JSON without its secrets. */
export function maskedJson(value: unknown): string {
  const json = JSON.stringify(value, (name, one) => (one && isSecret(name, one) ? '[Filtered]' : one), 2)
  return json?.slice(0, longestText) ?? ''
}

/** What isn't JSON is only measured, since nobody can tell what lies in it; so is what would take long to mask. */
function maskedText(text: string): string {
  const json = text.length < 10 * longestText ? parseJson(text) : undefined
  return json === undefined ? `${text.length} characters` : maskedJson(json)
}

/** Queries are left out: signed addresses carry their key there. */
const place = (method: string, url: URL) => `${method} ${url.origin}${url.pathname}`

export const logRequest = (method: string, url: URL, ...details: unknown[]) =>
  log([place(method, url), ...details.map(maskedJson).filter(Boolean)].join('\n'), { tag: 'http-request' })

/** What learners say in chats is only measured. */
const isChat = ({ pathname }: URL) => /\/im\//.test(pathname)

export function logAnswer(method: string, url: URL, response: Response, text: string) {
  const body = isChat(url) ? `${text.length} characters` : maskedText(text)
  const line = `${place(method, url)} ${response.status} ${response.statusText}\n${body}`
  if (response.ok) log(line, { tag: 'http-response' })
  else logError(`${line}\n${maskedJson(Object.fromEntries(response.headers))}`, { tag: 'http-error' })
}
