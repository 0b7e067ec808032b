import { readFileSync } from 'node:fs'

type Pair = [english: string, chinese: string]

export interface HandWritten {
  word: string
  en?: string
  zh?: string
  phrases?: Pair[]
  examples?: Pair[]
  synonyms?: string[]
  antonyms?: string[]
  /** Whether the words that come with the app have it. */
  isBasic: boolean
}

/** A later file changes what an earlier one says. */
const files = {
  basic: ['entries', 'places', 'expressions', 'forms', 'related', 'today'],
  further: ['exams', 'toefl', 'gre', 'frequent', 'names', 'idioms'],
}

const readEntries = (file: string): Omit<HandWritten, 'isBasic'>[] =>
  readFileSync(new URL(`../hand/${file}.jsonl`, import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line))

/** What was written for this app, by word in lower case. */
function readHandWritten() {
  const words = new Map<string, HandWritten>()
  for (const file of [...files.basic, ...files.further])
    for (const entry of readEntries(file)) {
      const key = entry.word.toLowerCase()
      words.set(key, { isBasic: files.basic.includes(file), ...words.get(key), ...entry })
    }
  return words
}

export const handWritten = readHandWritten()
