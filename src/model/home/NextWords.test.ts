import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import type { Databases } from '#/data/databases/Databases'
import type { TodayLearningWordItem } from '#/model/learning/chooseTodayWords'
import type { GlossaryWordLearningProvider } from '#/model/learning/GlossaryWordLearningProvider'
import type { Word } from '#/model/words/Word'
import type { AppState } from '#/platform/Device'
import { NextWords } from './NextWords'

type Learning = GlossaryWordLearningProvider['state']['status']

function start(words: string[]) {
  const clock = new FakeClock()
  const learning = new ValueStore<Learning>('ready')
  const databases = new ValueStore<Databases['state']['status']>('ready')
  const language = new ValueStore('zh_CN')
  let tell = (_: AppState) => {}
  let refreshes = 0
  const next = new NextWords(
    {
      subscribe: learning.subscribe,
      get state() {
        return { status: learning.value } as GlossaryWordLearningProvider['state']
      },
      get orderedPendingTasks() {
        return words.map((word) => ({ word }) as TodayLearningWordItem)
      },
      async refreshData() {
        refreshes++
        learning.value = 'ready'
      },
    },
    { getWords: async (asked) => asked.map((name) => ({ name, description: `${name} in ${language.value}` }) as Word) },
    {
      subscribe: language.subscribe,
      get dbLanguage() {
        return language.value
      },
    },
    {
      subscribe: databases.subscribe,
      get state() {
        return { status: databases.value }
      },
    },
    {
      onState(listener) {
        tell = listener
        return () => {}
      },
    },
    clock,
  )
  next.subscribe(() => {})
  return { next, learning, databases, language, clock, resume: () => tell('resumed'), refreshes: () => refreshes }
}

test('the next five words are shown with what the dictionary says in the language of the moment', async () => {
  const { next, language, learning } = start(['a', 'b', 'c', 'd', 'e', 'f'])
  await expect.poll(() => next.state.next.map(({ word }) => word)).toEqual(['a', 'b', 'c', 'd', 'e'])
  language.value = 'ja'
  learning.value = 'loading'
  await expect.poll(() => next.state.next[0]?.description).toBe('a in ja')
})

test('a learner who comes back on another day gets that day’s words', async () => {
  const { clock, resume, refreshes } = start(['a'])
  resume()
  expect(refreshes()).toBe(0)
  await clock.advance(24 * 60 * 60 * 1000)
  resume()
  expect(refreshes()).toBe(1)
})

test('words that another tab had are read as soon as they are here', () => {
  const { databases, learning, refreshes } = start(['a'])
  databases.value = 'inUse'
  learning.value = 'failed'
  databases.value = 'ready'
  expect(refreshes()).toBe(1)
})
