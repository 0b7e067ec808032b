import { beforeEach, expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { ValueStore } from '#/base/Store'
import type { Databases } from '#/data/databases/Databases'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import type { AppState } from '#/platform/Device'
import { FakePreferences } from '#/platform/Preferences'
import { followChanges } from './followChanges'
import { LearningEvents } from './LearningEvents'

const dayMs = 24 * 60 * 60 * 1000

let done: string[]
let clock: FakeClock
let settings: StudySettingsService
let databases: ValueStore<Databases['state']['status']>
let learning: { state: { status: string; currentGlossaryBook: { id: string } } }
let bookChanges: ValueStore<{ bookId: string } | undefined>
let learner: ValueStore<string>
let events: LearningEvents
let surprises: Events<void>
let comeBack: () => void

beforeEach(() => {
  done = []
  clock = new FakeClock()
  bookChanges = new ValueStore<{ bookId: string } | undefined>(undefined)
  learner = new ValueStore('anna')
  events = new LearningEvents()
  surprises = new Events()
  settings = new StudySettingsService(new FakePreferences(), clock)
  databases = new ValueStore('opening')
  learning = { state: { status: 'loading', currentGlossaryBook: { id: 'travel' } } }
  followChanges(
    {
      get state() {
        return learning.state
      },
      beginAnew: async () => void done.push('begin anew'),
      changeBook: async () => void done.push('change the book'),
      refreshData: async (options) => void done.push(options?.forceRemote ? 'ask the backend' : 'read'),
      loadTodayWords: async () => void done.push('choose'),
    },
    {
      learner,
      events,
      surprises,
      bookChanges,
      settings,
      databases: {
        subscribe: databases.subscribe,
        get state() {
          return { status: databases.value }
        },
      },
      device: {
        onState(listener: (state: AppState) => void) {
          comeBack = () => listener('resumed')
          return () => {}
        },
      },
      clock,
    },
  )
  databases.value = 'ready' // opened for the day's first words, which are on their way already
  learning.state.status = 'ready'
})

test.each([
  ['another learner', () => (learner.value = 'ben'), ['begin anew']],
  ['another book', () => events.tell({ step: 'bookChosen', isDone: true }), ['change the book']],
  ['a book that could not be had', () => events.tell({ step: 'bookChosen', isDone: false }), []],
  ['other words in the learning book', () => (bookChanges.value = { bookId: 'travel' }), ['read']],
  ['other words in another book', () => (bookChanges.value = { bookId: 'home' }), ['choose']],
  ['news from another phone', () => surprises.tell(), ['ask the backend']],
  ['another plan', () => settings.change({ studyWordsPerGroup: 5 }), ['choose']],
  ['another way of learning', () => settings.change({ learningMode: 'typing' }), []],
  ['coming back after a moment', () => comeBack(), []],
])('what %s means for the day', (_, change, expected) => {
  change()
  expect(done).toEqual(expected)
})

test.each([
  ['on another day gets that day’s words', dayMs],
  ['after a while gets what was learned on another phone', 10 * 60 * 1000],
])('who comes back %s, once', async (_, awayMs) => {
  await clock.advance(awayMs)
  comeBack()
  comeBack()
  expect(done).toEqual(['ask the backend'])
})

test('what was learned in another tab shows as soon as the databases are here again', () => {
  databases.value = 'inUse'
  databases.value = 'opening'
  expect(done).toEqual([])
  databases.value = 'ready'
  expect(done).toEqual(['read'])
})
