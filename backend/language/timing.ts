import type { Transcript } from './modelServer'
import { splitParts, splitSentences } from './splitSentences'

interface Timed {
  readonly start: number
  readonly end: number
}

export interface TimedSentence extends Timed {
  readonly sentence: string
  readonly parts: readonly (Timed & { readonly part: string })[]
}

const countLetters = (text: string) => text.match(/[\p{L}\p{N}]/gu)?.length ?? 0

/**
 * The sentences of a recording with the times of their words. Servers differ: some time words, some only whole segments,
 * and none of them divides words as the text does. Letters are the same everywhere, so they are what is counted.
 */
export function timeSentences({ text, words, segments }: Transcript): TimedSentence[] {
  const units = words?.length ? words.map((word) => ({ ...word, text: word.word })) : (segments ?? [])
  const times: Timed[] = units.flatMap(({ start, end, text }) => {
    const count = countLetters(text)
    const each = (end - start) / count
    return Array.from({ length: count }, (_, index) => ({
      start: start + index * each,
      end: start + (index + 1) * each,
    }))
  })
  let at = 0
  const take = (part: string): Timed => {
    const start = times[Math.min(at, times.length - 1)]?.start ?? 0
    at += countLetters(part)
    return { start, end: times[Math.min(at, times.length) - 1]?.end ?? start }
  }
  return splitSentences(text).map(({ sentence }) => {
    const parts = splitParts(sentence).map((part) => ({ part, ...take(part) }))
    return { sentence, start: parts[0]?.start ?? 0, end: parts.at(-1)?.end ?? 0, parts }
  })
}
