import { createHash } from 'node:crypto'

/** What is kept of a text that opens something: who reads a backup gets in nowhere. */
export const digest = (text: string) => createHash('sha256').update(text).digest('hex')
