import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { type PlacedSentence, splitParts, splitSentences } from '../language/splitSentences'
import type { TimedSentence } from '../language/timing'
import type { Span } from '../speech/wordTimes'

/** The sentences of a learner's text. One that is laid out by hand has a sentence on each line. */
export const divideText = (text: string, isManualFormat: boolean): PlacedSentence[] =>
  isManualFormat
    ? [...text.matchAll(/\S.*/g)].map(({ 0: line, index }) => ({ sentence: line.trim(), index, isParagraph: false }))
    : splitSentences(text)

const round = (seconds: number) => Math.round(seconds * 1000) / 1000

/** As the app reads them. `times` has the words of each sentence. */
export function describeSentences(
  sentences: readonly Pick<PlacedSentence, 'sentence' | 'index'>[],
  translations: readonly string[],
  times: readonly (readonly Span[])[],
): ArticleSentence[] {
  return sentences.map(({ sentence, index }, number) => {
    const spans = times[number] ?? []
    let startIndex = index
    const parts = splitParts(sentence).map((part, at) => {
      const { start = 0, end = 0 } = spans[at] ?? {}
      const described = { part, startIndex, endIndex: startIndex + part.length, start: round(start), end: round(end) }
      startIndex = described.endIndex
      return described
    })
    return {
      sentence,
      translation: translations[number] ?? '',
      start: parts[0]?.start ?? 0,
      end: parts.at(-1)?.end ?? 0,
      startIndex: index,
      endIndex: index + sentence.length,
      parts,
    }
  })
}

/** The sentences of a recording with their places in its text, which they make together. */
export function placeHeard(heard: readonly TimedSentence[]) {
  let index = 0
  const placed = heard.map(({ sentence }) => {
    const one = { sentence, index, isParagraph: false }
    index += sentence.length + 1
    return one
  })
  return {
    sentences: placed,
    text: heard.map(({ sentence }) => sentence).join('\n'),
    times: heard.map(({ parts }) => parts),
  }
}
