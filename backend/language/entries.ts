import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from '../settings'

/** An entry of the dictionary as it was written by hand; `scripts/dictionary/README.md` tells more. */
export interface Entry {
  readonly word: string
  readonly zh?: string
  readonly examples?: readonly (readonly [english: string, chinese: string])[]
  readonly phrases?: readonly (readonly [english: string, chinese: string])[]
}

const readLines = (file: string) => readFileSync(file, 'utf8').trim().split('\n')
const read = (name: string): Entry[] =>
  readLines(join(root, `scripts/dictionary/hand/${name}.jsonl`)).map((line) => JSON.parse(line))

export const frequent = read('entries') // the most frequent first
export const entries = [...frequent, ...read('expressions'), ...read('places')]

/** English sentences with their Chinese, as the dictionary has them. */
export const sentences = entries.flatMap(({ examples = [] }) => examples)

export const key = (sentence: string) => sentence.toLowerCase().replace(/[^a-z0-9' ]/g, '')
const bySentence = new Map(sentences.map(([english, chinese]) => [key(english), chinese]))

/** The Chinese of a sentence, if it is one of ours. */
export const findSentence = (sentence: string): string | undefined => bySentence.get(key(sentence))
