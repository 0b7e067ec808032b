/*
 * Builds complete articles and sentences for tests, so that a test names only the fields it is
 * about. The given fields are spread last and therefore win over the defaults, while the title and
 * the file addresses are derived from the id.
 */
import type { Article } from './Article'
import type { ArticleSentence } from './ArticleSentence'

/** An article that can be studied. */
export const makeArticle = (change: Partial<Article> & { readonly id: string }): Article => ({
  title: `Article ${change.id}`,
  enTitle: null,
  status: 'DONE',
  failure: null,
  coverImage: null,
  addTime: '2027-01-01T08:00:00.000Z',
  updateTime: '2027-01-01T08:00:00.000Z',
  audioUrl: `https://files.example/${change.id}.mp3`,
  videoUrl: null,
  sentencesUrl: `https://files.example/${change.id}.json`,
  subtitleUrl: null,
  audioRevision: '1',
  isFavorite: false,
  author: null,
  shareInfo: null,
  from: null,
  fromId: null,
  fromExtra: null,
  fileTransfer: null,
  order: 0,
  content: null,
  vocabularyLevel: null,
  isRecommended: false,
  audioDuration: null,
  playCount: 0,
  ...change,
})

/** A sentence with a word at each of the times, in seconds. */
export function makeSentence(
  start: number,
  end: number,
  words: readonly (readonly [text: string, start: number])[] = [],
) {
  // Each word lasts 0.3 seconds, so one that starts at 1 ends at 1.3, even if the sentence or the
  // next word sets in earlier. Their text indices are all 0 and say nothing about places in the
  // sentence.
  const parts = words.map(([part, at]) => ({ part, start: at, end: at + 0.3, startIndex: 0, endIndex: 0 }))
  return { sentence: 'Text', translation: '', start, end, startIndex: 0, endIndex: 4, parts } satisfies ArticleSentence
}
