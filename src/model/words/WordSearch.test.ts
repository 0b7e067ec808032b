/*
 * Drives a WordSearch through a repository whose answers the tests give by hand, so that they
 * decide when and in what order searches end. Both ends of a pending promise lie in a map under
 * the text that was asked for; a test starts a search, settles it there and only then awaits it.
 */
import { expect, test } from 'vitest'
import type { Word } from './Word'
import { WordSearch } from './WordSearch'

function start() {
  const asked = new Map<string, { answer: (words: Word[]) => void; fail: (error: Error) => void }>()
  const search = new WordSearch({
    searchWords: (text) => new Promise((answer, fail) => asked.set(text, { answer, fail })),
    findSimilarWords: async (text) => (text === 'recieve' ? found('receive') : []),
  })
  return { search, asked }
}

const found = (name: string): Word[] => [{ dictId: name, name, description: null }]

test('shows only what belongs to the latest text, in whatever order the answers come', async () => {
  const { search, asked } = start()
  // The last text trims to the keyword that 'ap ' has just set, so it asks nothing: a second
  // question for 'ap' would replace the first one's entry, which then could never be settled.
  const running = ['b', 'a', 'ap ', ' ap'].map((text) => search.search(text))
  expect([...asked.keys()]).toEqual(['b', 'a', 'ap'])
  asked.get('ap')?.answer(found('apple'))
  asked.get('a')?.answer(found('a'))
  // Turn 1 fails when turn 3 is the latest: that is logged, but leaves the status alone.
  asked.get('b')?.fail(new Error('in use'))
  await Promise.all(running)
  expect(search.state).toEqual({ status: 'ready', keyword: 'ap', words: found('apple'), similarWords: [] })
  // An empty keyword doesn't reach the repository, or this would wait forever.
  await search.search('')
  expect(search.state.words).toEqual([])
})

test('who has made a slip finds what was meant, but not among the words', async () => {
  const { search, asked } = start()
  const running = search.search('recieve')
  asked.get('recieve')?.answer([])
  await running
  expect(search.state).toMatchObject({ words: [], similarWords: found('receive') })
})

test('a failure is not an empty list', async () => {
  const { search, asked } = start()
  const running = search.search('a')
  asked.get('a')?.fail(new Error('in use'))
  await running
  expect(search.state.status).toBe('failed')
})
