import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { refusal, success } from '#/base/Outcome'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { Word } from '#/model/words/Word'
import { WordPageDetails } from './WordPageDetails'

/**
 * An entry that is complete unless a test overrides some of its fields.
 */
const apple = (fields: Partial<DictionaryEntry> = {}) =>
  new DictionaryEntry('apple', {
    dictId: 'id',
    dbLanguage: 'zh_CN',
    translation: '苹果',
    translateUpdateTime: 5,
    ...fields,
  })
const untranslated = apple({ translation: null, translateUpdateTime: null })
const failure = refusal({ kind: 'unreached', code: -1, message: 'offline' } as const)

/**
 * `onPhone` is what the phone knows, and `answers` are what the server says, one for each request.
 * Once they run out, `shift` gives `undefined`, which becomes a success without an entry. The
 * details are followed right away, and `close` ends that as leaving the page would.
 */
function open(onPhone: DictionaryEntry, ...answers: (DictionaryEntry | typeof failure | undefined)[]) {
  const clock = new FakeClock()
  const timeline: string[] = []
  const repository = {
    getWordInfo: async () => onPhone,
    requestWordInfo: async (word: string, { updateTime }: { updateTime?: number | null } = {}) => {
      // Time, word and update time in one line: "0 apple 5" is a request at the start for a
      // translation of time 5.
      timeline.push(`${clock.ticks()} ${word} ${updateTime}`)
      const answer = answers.shift()
      return answer && 'ok' in answer ? answer : success(answer)
    },
  }
  const history: string[] = []
  const provider = {
    addItem: async ({ name, description }: Word) => void history.push(`${name} ${description}`),
    refreshItems: async () => {},
  }
  const details = new WordPageDetails('Apple', repository, provider, clock)
  return { details, clock, timeline, history, close: details.follow() }
}

test('a word of the phone is shown at once, remembered, and brought up to date once', async () => {
  const { details, clock, timeline, history } = open(apple(), apple({ translation: 'n. 苹果' }))
  await clock.advance(60_000)
  expect(details.state).toMatchObject({ status: 'ready', entry: { translation: 'n. 苹果' } })
  // The history holds the older translation because the word is added before the server is asked.
  expect([timeline, history]).toEqual([['0 apple 5'], ['apple 苹果']])
})

test('a word that only the server has is asked for once', async () => {
  const { details, clock, timeline, history } = open(new DictionaryEntry('Apple'), apple())
  await clock.advance(60_000)
  expect(details.state).toMatchObject({ status: 'ready', entry: { word: 'apple' } })
  // Loading itself has asked the server here, so no second request follows to refresh the entry.
  expect([timeline, history]).toEqual([['0 Apple undefined'], ['apple 苹果']])
})

test('a translation is awaited, more and more patiently, until it is there or the page closes', async () => {
  const answers = [untranslated, failure, undefined, untranslated, apple()]
  const { details, clock, timeline } = open(untranslated, ...answers)
  await clock.advance(60_000)
  // The waits are 2, 2, 3 and 3 seconds. A failure and an empty answer don't end the polling; the
  // fifth answer does, as it brings the translation.
  expect(timeline).toEqual([0, 2000, 4000, 7000, 10_000].map((time) => `${time} apple null`))
  expect(details.state.entry.translation).toBe('苹果')

  const closed = open(untranslated)
  await closed.clock.advance(3000)
  closed.close()
  await closed.clock.advance(60_000)
  // Requests went out at 0 and 2000; the one due at 4000 never comes, since the page closed at
  // 3000.
  expect(closed.timeline).toHaveLength(2)
})

test.each([
  ['nobody knows', undefined, { status: 'ready', message: '' }],
  ['can not be asked for', failure, { status: 'failed', message: 'offline' }],
])('a word that %s is not remembered', async (_, answer, state) => {
  const { details, clock, history } = open(new DictionaryEntry('Apple'), answer)
  await clock.advance(60_000)
  // The entry is still the bare name that the page began with, in either case.
  expect(details.state).toEqual({ ...state, entry: new DictionaryEntry('Apple') })
  expect(history).toEqual([])
})
