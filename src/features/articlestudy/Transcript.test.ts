/*
 * Checks how a transcript follows an article through its versions: what it asks for, when it
 * fails, and that a text once shown stays until a new one has arrived. The fake assets answer by
 * audio revision and note each question, so needless ones would be noticed.
 */
import { expect, test } from 'vitest'
import type { Article } from '#/model/articles/Article'
import { makeArticle, makeSentence } from '#/model/articles/testing'
import { Transcript } from './Transcript'

test('a newer version of the text replaces the one that is shown, once it is whole', async () => {
  const article = makeArticle({ id: 'a', subtitleUrl: 'https://files.example/a.srt' })
  // Revisions 0 and 3 are absent, so asking for them gives undefined, as for a text that can't be
  // had.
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
  // Not awaited at first, so that the loading state can be seen before the answer comes.
  const retry = transcript.retry({ ...article, audioRevision: '0' })
  expect(transcript.state.status).toBe('loading') // so that a tap shows
  await retry
  expect(transcript.state.status).toBe('failed')
  await transcript.follow(article)
  const { sentences } = transcript.state
  // None of the next three steps asks for a text: a new title keeps the revision, and the other
  // two lack the address of the subtitles or of the sound.
  await transcript.follow({ ...article, title: 'Another title' })
  await transcript.follow({ ...article, audioRevision: '2', subtitleUrl: null })
  await transcript.follow({ ...article, audioRevision: '2', audioUrl: null })
  await transcript.follow({ ...article, audioRevision: '3' }) // can't be had
  // The failure of revision 3 leaves both the status and the sentences of revision 1 in place.
  expect(transcript.state).toMatchObject({ status: 'ready', sentences })
  expect(asked).toEqual(['0', '0', '1', '3'])
  await transcript.follow({ ...article, audioRevision: '2' })
  expect(transcript.state.sentences).toEqual(texts.get('2'))

  // The revision stays the same, so only the notice from the assets can lead to a new question.
  // The listener gives nothing to await, hence the polling.
  texts.set('2', [makeSentence(0, 3)]) // corrected, in the same version
  for (const tell of listeners) tell('a')
  await expect.poll(() => transcript.state.sentences).toEqual(texts.get('2'))
})
