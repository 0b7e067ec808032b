import { beforeEach, expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import { DayTasks } from '#/model/learning/DayTasks'
import type { LearningDay } from '#/model/learning/LearningDay'
import type { Word } from '#/model/words/Word'
import { FakePreferences } from '#/platform/Preferences'
import { TodayWords } from './TodayWords'

type Learning = LearningDay['state']

const dayMs = 24 * 60 * 60 * 1000
const ready = (words: readonly string[], done = 0) =>
  ({
    status: 'ready',
    currentGlossaryBook: { name: 'Travel', description: null, isDefault: false },
    bookLearningStats: { unseenCount: 30, dueReviewCount: 5, totalWords: 40 },
    tasks: new DayTasks([
      ...words.map((word) => ({ word, type: 'learn', status: 'todo', correctCount: 0 }) as const),
      ...Array.from(
        { length: done },
        (_, at) => ({ word: `${at}`, type: 'learn', status: 'done', correctCount: 3 }) as const,
      ),
    ]),
  }) as unknown as Learning
const loading = { status: 'loading' } as Learning
const failed = { status: 'failed' } as Learning

let learning: ValueStore<Learning>
let language: ValueStore<string>
let clock: FakeClock
let preferences: FakePreferences
let learner: ValueStore<string>

beforeEach(() => {
  learning = new ValueStore(loading)
  language = new ValueStore('zh_CN')
  clock = new FakeClock()
  preferences = new FakePreferences()
  learner = new ValueStore('u1')
})

const define = async (words: readonly string[]) =>
  words.map((name) => ({ name, description: `${name} in ${language.value}` }) as Word)

/** Home, as it is opened at each start of the app. */
function open(getWords = define) {
  const today = new TodayWords({
    learning: {
      subscribe: learning.subscribe,
      get state() {
        return learning.value
      },
      async refreshData() {},
    },
    dictionary: { getWords },
    language: {
      subscribe: language.subscribe,
      get dbLanguage() {
        return language.value
      },
    },
    learner: {
      subscribe: learner.subscribe,
      get state() {
        return { id: learner.value, supabaseUserId: learner.value, owner: '' }
      },
    },
    preferences,
    clock,
  })
  today.subscribe(() => {})
  return today
}

test('four of the words that are left are shown, whatever the order in which they are asked', async () => {
  const today = open()
  learning.value = ready(['f', 'b', 'a', 'e', 'd', 'c'], 2)
  await expect.poll(() => today.state.today).toMatchObject({ learnCount: 6, completedSteps: 6, totalSteps: 24 })
  expect(today.state.today?.words.map(({ word }) => word)).toEqual(['a', 'b', 'c', 'd'])
  language.value = 'ja'
  await expect.poll(() => today.state.today?.words[0]?.description).toBe('a in ja')
})

test('the last look is there at once on the same day, and gives way to the new one', async () => {
  const before = open()
  learning.value = ready(['a'])
  await expect.poll(() => before.state.today?.words[0]?.description).toBe('a in zh_CN')
  learning.value = loading
  const again = open()
  expect(again.state.today).toEqual(before.state.today)
  learning.value = ready(['b'])
  await expect.poll(() => again.state.today?.words[0]?.word).toBe('b')

  learning.value = loading
  await clock.advance(dayMs)
  expect(open().state).toEqual({ status: 'loading', today: undefined })
})

test('the first words of a phone do not wait for its dictionary', async () => {
  let install = () => {}
  const isInstalled = new Promise<void>((resolve) => {
    install = resolve
  })
  const today = open((words) => isInstalled.then(() => define(words)))
  learning.value = ready(['a'])
  expect(today.state.today).toMatchObject({ learnCount: 1, words: [{ word: 'a', description: null }] })
  install()
  await expect.poll(() => today.state.today?.words[0]?.description).toBe('a in zh_CN')
})

test('a new try after a failure is not shown as failed', async () => {
  const today = open()
  learning.value = failed
  await expect.poll(() => today.state.status).toBe('failed')
  learning.value = loading
  expect(today.state.status).toBe('loading')
})

test("the day of the learner before isn't shown to the next one, nor kept as theirs", async () => {
  const today = open()
  learning.value = ready(['a'])
  await expect.poll(() => today.state.status).toBe('ready')
  learning.value = ready(['b']) // is still being described
  learner.value = 'u2'
  learning.value = loading
  expect(today.state).toEqual({ status: 'loading', today: undefined })
  learning.value = ready(['c'])
  await expect.poll(() => today.state.today?.words[0]?.word).toBe('c')
  expect(preferences.get('home_today_u1')).toContain('"a"')
})
