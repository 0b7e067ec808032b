import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { makeArticle } from '#/model/articles/testing'
import { findArticleSentenceIndexAt, HeardPlace } from './HeardPlace'
import { measureGap, SentenceGapReporter } from './SentenceGapReporter'
import { TextFollower } from './TextFollower'
import { Transcript } from './Transcript'

/** A sentence with a word at each of the times. */
function makeSentence(start: number, end: number, words: readonly (readonly [text: string, start: number])[] = []) {
  const parts = words.map(([part, at]) => ({ part, start: at, end: at + 0.3, startIndex: 0, endIndex: 0 }))
  return { sentence: 'Text', translation: '', start, end, startIndex: 0, endIndex: 4, parts } satisfies ArticleSentence
}

test.each([
  [500, -1],
  [1000, 0],
  [2200, 0], // between the two
  [2500, 1],
  [9000, 1],
])('at %i ms the sentence with the index %i is heard', (positionMs, index) => {
  expect(findArticleSentenceIndexAt([makeSentence(1, 2), makeSentence(2.5, 4)], positionMs)).toBe(index)
})

test('words are heard from just before their marks, and a gap in the sound changes nothing', () => {
  const sentences = [
    makeSentence(1, 2, [['One ', 1]]),
    makeSentence(3, 5, [
      ['Two ', 3],
      ['words', 4],
    ]),
  ]
  const place = new HeardPlace()
  const at = (positionMs: number) => {
    place.follow(sentences, positionMs)
    return [place.state.index, place.state.partIndex]
  }
  expect([0, 949, 950, 2500, 2949, 2950, 3949, 3950, 9000].map(at)).toEqual([
    [0, -1],
    [0, -1],
    [0, 0],
    [0, 0],
    [0, 0],
    [1, 0],
    [1, 0],
    [1, 1],
    [1, 1],
  ])
  expect(at(0)).toEqual([0, -1]) // it is over, and stands at its beginning again
})

test.each([
  [
    'the first word that is spoken',
    makeSentence(12.8, 14, [
      [',', 12.8],
      ['word', 12.9],
    ]),
    { gapMs: 560 },
  ],
  ['less than half a millisecond too early', makeSentence(0, 0, [['word', 12.3396]]), { gapMs: 0 }],
  ['a word that begins too early', makeSentence(12, 14, [['word', 12]]), { reason: 'negative_gap' }],
  ['no words', makeSentence(13, 14), { reason: 'empty_next_parts' }],
  ['marks only', makeSentence(13, 14, [['...', 13]]), { reason: 'missing_first_part' }],
])('the gap before a sentence with %s', (_, next, gap) => {
  expect(measureGap(makeSentence(10, 12.34), next)).toEqual(gap)
})

test('each step to the next sentence is told once, and jumps are not', () => {
  const told: unknown[] = []
  const reporter = new SentenceGapReporter(
    { track: (name, facts) => void told.push([name, facts?.sentenceIndex]) },
    'a',
  )
  const sentences = Array.from({ length: 200 }, (_, index) => makeSentence(index, index + 0.5, [['word', index]]))
  for (const [from, to] of [
    [0, 1],
    [0, 1],
    [1, 3],
    [3, 2],
  ] as const)
    reporter.reportSentenceGapTransition(sentences, from, to)
  expect(told).toEqual([['learning_article.sentence_gap', '0->1']])
  for (const index of sentences.keys()) reporter.reportSentenceGapTransition(sentences, index, index + 1)
  expect(told).toHaveLength(100)
})

function followText() {
  const clock = new FakeClock()
  const shown: number[] = []
  let isOut = true
  const text = { scrollTo: (index: number) => void shown.push(index), isOutOfView: () => isOut }
  return { clock, shown, follower: new TextFollower(clock, text), see: () => (isOut = false) }
}

test('who scrolls while it plays is brought back ten seconds after the last scrolling', async () => {
  const { clock, shown, follower } = followText()
  follower.setPlaying(true)
  follower.reach(1)
  follower.leave()
  follower.scroll(500)
  await clock.advance(9000)
  follower.rest()
  follower.reach(2)
  expect([shown, follower.state.isSyncShown]).toEqual([[1], true])
  await clock.advance(9999)
  expect(shown).toEqual([1])
  await clock.advance(1)
  expect([shown, follower.state.isSyncShown]).toEqual([[1, 2], false])
  follower.reach(3)
  expect(shown).toEqual([1, 2, 3])
})

test('who scrolls while it is paused is left there, with a way back once it plays', async () => {
  const { clock, shown, follower, see } = followText()
  follower.leave()
  follower.rest()
  expect(follower.state.isSyncShown).toBe(false)
  follower.setPlaying(true)
  follower.reach(1)
  await clock.advance(60_000)
  expect([shown, follower.state.isSyncShown]).toEqual([[], true])
  see()
  follower.scroll(10)
  expect(follower.state.isSyncShown).toBe(false)
  follower.syncToCurrentSentence()
  expect(shown).toEqual([1])
})

test('the bar goes when the learner reads on, and comes on the way back', () => {
  const { follower } = followText()
  const isShownAfter = (offset: number) => {
    follower.scroll(offset)
    return follower.state.isBarShown
  }
  expect([20, 60].map(isShownAfter)).toEqual([true, true]) // the text follows the voice
  follower.leave()
  expect([66, 71, 65, 60, 90].map(isShownAfter)).toEqual([true, false, false, true, false])
  follower.scroll(34, true) // without the bar, there is less to scroll
  expect(follower.state.isBarShown).toBe(false)
  expect(isShownAfter(0)).toBe(true)
})

test('a newer version of the text replaces the one that is shown, once it is whole', async () => {
  const article = makeArticle({ id: 'a', subtitleUrl: 'https://files.example/a.srt' })
  const texts = new Map([
    ['1', [makeSentence(0, 1)]],
    ['2', [makeSentence(0, 2)]],
  ])
  const asked: unknown[] = []
  const listeners: ((id: string) => void)[] = []
  const assets = {
    getSentences: async ({ audioRevision }: Article) => {
      asked.push(audioRevision)
      return texts.get(audioRevision ?? '')
    },
    onSentencesChange(listener: (id: string) => void) {
      listeners.push(listener)
      return () => {}
    },
  }
  const transcript = new Transcript(assets, { getMediaUrl: ({ audioUrl }) => audioUrl ?? undefined })
  transcript.subscribe(() => {})
  await transcript.follow({ ...article, audioRevision: '0' })
  expect(transcript.state.status).toBe('failed')
  const retry = transcript.retry({ ...article, audioRevision: '0' })
  expect(transcript.state.status).toBe('loading') // so that a tap shows
  await retry
  expect(transcript.state.status).toBe('failed')
  await transcript.follow(article)
  const { sentences } = transcript.state
  await transcript.follow({ ...article, title: 'Another title' })
  await transcript.follow({ ...article, audioRevision: '2', subtitleUrl: null })
  await transcript.follow({ ...article, audioRevision: '2', audioUrl: null })
  await transcript.follow({ ...article, audioRevision: '3' }) // can't be had
  expect(transcript.state).toMatchObject({ status: 'ready', sentences })
  expect(asked).toEqual(['0', '0', '1', '3'])
  await transcript.follow({ ...article, audioRevision: '2' })
  expect(transcript.state.sentences).toEqual(texts.get('2'))

  texts.set('2', [makeSentence(0, 3)]) // corrected, in the same version
  for (const tell of listeners) tell('a')
  await expect.poll(() => transcript.state.sentences).toEqual(texts.get('2'))
})
