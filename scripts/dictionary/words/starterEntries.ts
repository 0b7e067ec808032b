import type { Entry } from './entries.ts'

/**
 * The words that come with the app, and with "run" also "running", where this is a word of its own.
 * Else it could no longer be looked up once the app has the whole search file but not yet the other files.
 */
export function starterEntries(entries: Entry[]) {
  const written = entries.filter((entry) => entry.isStarter)
  const forms = new Set(written.flatMap((entry) => entry.forms.map(([form]) => form.toLowerCase())))
  return entries.filter((entry) => entry.isStarter || forms.has(entry.word))
}
