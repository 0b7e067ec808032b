import { createHash } from 'node:crypto'

/** What is kept of a text that opens something: who reads a backup gets in nowhere. */
export const digest = (text: string) => createHash('sha256').update(text).digest('hex')

/** For what is read from a file: older versions kept some of these texts as they were. */
export const digested = (kept: string) => (/^[0-9a-f]{64}$/.test(kept) ? kept : digest(kept))
