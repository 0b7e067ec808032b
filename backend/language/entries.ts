import { readVocabulary } from '../dictionary'

/** All of the dictionary, the most frequent words first. */
export const { entries, forms } = readVocabulary()
export type Entry = (typeof entries)[number]

/** English sentences with their Chinese, as the dictionary has them. */
export const sentences = entries.flatMap(({ examples }) => examples).filter(([, chinese]) => chinese)

export const key = (sentence: string) => sentence.toLowerCase().replace(/[^a-z0-9' ]/g, '')
const bySentence = new Map(sentences.map(([english, chinese]) => [key(english), chinese]))

/** The Chinese of a sentence, if it is one of ours. */
export const findSentence = (sentence: string): string | undefined => bySentence.get(key(sentence))
