const secretNames = /password|token|secret|signature|authorization|cookie|credential|session(?!_?id)/i
const filtered = '[Filtered]'

/** A text named "code" was mailed to the learner; the API's own "code" is a number. */
export const isSecret = (name: string, value: unknown): boolean =>
  secretNames.test(name) || (name.toLowerCase() === 'code' && typeof value === 'string')

const unreadable = ' is not valid JSON'

/**
 * The browser quotes what it couldn't read, and that may be anything that the learner wrote. Answers of a server have no
 * such end, and to look for the quotation alone in a long one would hold the page up.
 */
const withoutQuotedData = (text: string) =>
  text.includes(unreadable) ? text.replace(/(\.\.\.)?".*"(\.\.\.)? is not valid JSON/s, filtered + unreadable) : text

/** The same text without the secrets that stand in the queries of addresses. */
export function scrubText(text: string): string {
  return withoutQuotedData(text).replace(
    /(^|[?&])([^=?&\s]+)=([^&\s,)]+)/g,
    (all, mark: string, name: string, value: string) => {
      if (!secretNames.test(name)) return all
      const end = /[^\w\-.~%]+$/.exec(value)?.[0] ?? '' // a quotation mark or bracket that only follows the address
      return `${mark}${name}=${filtered}${end}`
    },
  )
}

/** What leaves the device or goes into the log passes here: a copy without secrets, at any depth. */
export function scrub(value: unknown): unknown {
  if (typeof value === 'string') return scrubText(value)
  if (Array.isArray(value)) return value.map(scrub)
  if (typeof value !== 'object' || value === null || value instanceof Date) return value
  return Object.fromEntries(
    Object.entries(value).map(([name, one]) => [name, one && isSecret(name, one) ? filtered : scrub(one)]),
  )
}
