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
}

const readEntries = (file: string): HandWritten[] =>
  readFileSync(new URL(`../hand/${file}`, import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line))

/** What was written for this app, by word in lower case. A later file changes what an earlier one says. */
function readHandWritten() {
  const words = new Map<string, HandWritten>()
  for (const file of ['entries.jsonl', 'places.jsonl', 'expressions.jsonl', 'forms.jsonl', 'related.jsonl']) {
    for (const entry of readEntries(file)) {
      const key = entry.word.toLowerCase()
      words.set(key, { ...words.get(key), ...entry })
    }
  }
  return words
}

export const handWritten = readHandWritten()
