import { type InferOutput, nullish, number, string } from 'valibot'
import { list, maybe, record, wholeNumber } from '#/base/schema'

/** From the beginning of the sound or film, in seconds. */
const seconds = nullish(number(), 0)

/** A word or a short group of words. */
export type SentencePart = InferOutput<typeof sentencePartSchema>
const sentencePartSchema = record({
  part: string(),
  startIndex: wholeNumber,
  endIndex: wholeNumber,
  start: seconds,
  end: seconds,
})

/** A sentence of an article, and when it is heard. */
export type ArticleSentence = InferOutput<typeof articleSentenceSchema>
const articleSentenceSchema = record({
  sentence: string(),
  /** Empty when there is none. */
  translation: string(),
  start: seconds,
  end: seconds,
  startIndex: wholeNumber,
  endIndex: wholeNumber,
  parts: maybe(list(sentencePartSchema)),
})

/**
 * A time of the text in whole milliseconds. All that compares or seeks such times takes them from here: 8.028 s would else be a
 * little more than 8028 ms, and who goes there would stand before it.
 */
export const toMs = (seconds: number): number => Math.trunc(seconds * 1000)

/** The file behind an article's `sentencesUrl`, readable as a whole or not at all. */
export const articleSentencesSchema = list(articleSentenceSchema)

export const ArticleSentence = {
  /** How long it takes at a speed, 1 being the normal one. Zero when its times make no sense. */
  getDurationMs({ start, end }: ArticleSentence, speed = 1): number {
    if (!(start >= 0 && end > start)) return 0
    return Math.round((end / speed) * 1000) - Math.round((start / speed) * 1000)
  },
}
