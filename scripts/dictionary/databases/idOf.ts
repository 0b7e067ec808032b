import { createHash } from 'node:crypto'

/** The id of a word in lower case, the same in all files and all editions. */
export const idOf = (word: string) => createHash('md5').update(word).digest('hex').slice(0, 12)
