import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { FakePreferences } from '#/platform/Preferences'
import { TypingDictationSettings } from './TypingDictationSettings'
import { type TypingRun, WordTypingController } from './WordTypingController'

function start(words: readonly string[], run: Partial<TypingRun> = {}) {
  const clock = new FakeClock()
  /** What is heard and reported, in its order. */
  const events: string[] = []
  const lookups = new Map<string, (entry: DictionaryEntry) => void>()
  const controller = new WordTypingController(
    {
      words,
      onComplete: () => events.push('end'),
      onWordComplete: ({ word, errorCount, hintUsed }) =>
        events.push(`done ${word} ${errorCount}${hintUsed ? ' with a hint' : ''}`),
      onConsecutiveErrors: (longPress) => events.push(`help ${longPress}`),
      ...run,
    },
    {
      clock,
      words: { getWordInfo: (word) => new Promise((answer) => lookups.set(word, answer)) },
      sounds: {
        playKeySound: () => events.push('click'),
        playWordChangeSound: () => events.push('chime'),
        playErrorSound: async () => void events.push('beep'),
      },
      voice: { speak: (word) => events.push(`"${word}"`), preload: () => {} },
    },
  )
  const leave = controller.subscribe(() => {})
  /** Each character is a key, "<" the one that deletes. */
  const type = (keys: string) => {
    for (const key of keys) {
      const { displayText } = controller.state.input
      controller.onInputChanged(key === '<' ? displayText.slice(0, -1) : displayText + key)
    }
  }
  const heard = () => events.splice(0)
  return { controller, clock, type, heard, lookups, leave }
}

test('a run from the first key to the last', async () => {
  const { controller, clock, type, heard } = start(['cat', 'dog'])
  controller.start()
  expect(heard()).toEqual(['"cat"'])
  type('cx')
  await clock.advance(0)
  expect(heard()).toEqual(['click', 'beep', '"cat"'])
  type('<at')
  expect(heard()).toEqual(['click', 'click'])
  await clock.advance(100)
  expect(heard()).toEqual(['done cat 1', 'chime', '"dog"'])
  expect(controller.state).toMatchObject({ currentIndex: 1, input: { displayText: '' } })

  type('dog')
  await clock.advance(599)
  expect(heard()).toEqual(['click', 'click', 'click', 'done dog 0', 'chime'])
  expect(controller.state.status).toBe('ending')
  await clock.advance(1)
  expect(heard()).toEqual(['end'])
  expect(controller.getStatistics()).toMatchObject({ totalKeyPresses: 7, correctCharacters: 6 })
  expect(controller.getStatistics().accuracy).toBeCloseTo(85.7, 1)
})

test('what is typed when a word is finished belongs to no other word', async () => {
  const { controller, clock, type, heard } = start(['cat', 'dog', 'owl'])
  type('cat t')
  await clock.advance(100)
  type(' ')
  await clock.advance(1000)
  expect(controller.state).toMatchObject({ currentIndex: 1, input: { displayText: '' } })
  expect(controller.getStatistics().totalKeyPresses).toBe(3)

  // The learner turns the card before its last letter has had its moment.
  type('dog')
  controller.onPageChanged(2)
  heard()
  await clock.advance(1000)
  expect(controller.state.currentIndex).toBe(2)
  expect(heard()).toEqual([])
})

test('a last letter that is deleted at once finishes nothing', async () => {
  const { clock, type, heard } = start(['cat'])
  type('cat<')
  await clock.advance(1000)
  expect(heard()).not.toContain('end')
  type('t')
  await clock.advance(600)
  expect(heard()).toContain('end')
})

test('going beyond a wrong word is refused and counts as nothing; deleting is never wrong', async () => {
  const { controller, type, heard } = start(['ice cream'])
  type('ixe')
  heard()
  const { shakes, statistics } = controller.state
  type('c')
  expect(heard()).toEqual(['beep'])
  expect(controller.state.shakes).toBe(shakes + 1)
  expect(controller.state.statistics).toBe(statistics)
  type('<<')
  expect(heard()).toEqual([])
  expect(controller.state).toMatchObject({ shakes: shakes + 1, input: { displayText: 'i', hasWordError: false } })
  expect([...controller.mistakeCharPositions]).toEqual([1])
})

test('the clock stands still 15 seconds after the last key, and goes on with the next', async () => {
  const { controller, clock, type } = start(['pronunciation'])
  type('p')
  await clock.advance(10_500)
  type('r')
  await clock.advance(60_000)
  expect(controller.state.statistics.formattedPracticeTime).toBe('00:25')
  type('o')
  await clock.advance(2000)
  expect(controller.getStatistics()).toMatchObject({ practiceTimeInSeconds: 27, correctCharacters: 3 })
  expect(controller.getStatistics().wpm).toBeCloseTo(3 / 5 / (27 / 60))
})

test('after three wrong letters in a row the hidden ones are offered, and a hint is told once', async () => {
  const preferences = new FakePreferences()
  const evidence: object[] = []
  const { controller, clock, type, heard } = start(['cat'], {
    hideStrategy: TypingDictationSettings.enabled(preferences),
    onAttemptEvidence: (now) => evidence.push(now),
  })
  type('x<x<')
  expect(heard()).not.toContain('help true')
  type('x<')
  expect(heard()).toContain('help true')
  type('x<')
  expect(heard()).not.toContain('help true')
  for (const isHintShown of [true, false, true]) {
    controller.toggleHint()
    expect(controller.state.isHintShown).toBe(isHintShown)
  }
  expect(evidence).toHaveLength(5)
  expect(evidence.at(-1)).toEqual({ wordIndex: 0, word: 'cat', errorCount: 4, hintUsed: true })
  type('cat')
  await clock.advance(100)
  expect(heard()).toContain('done cat 4 with a hint')
})

test('the word of the list is typed, and a late entry serves only its own card', async () => {
  const { controller, clock, type, heard, lookups } = start(['went', 'dog'])
  type('went')
  await clock.advance(100)
  expect(heard()).toContain('done went 0')
  const go = new DictionaryEntry('go')
  lookups.get('went')?.(go)
  await clock.advance(0)
  expect([...controller.state.entries]).toEqual([[0, go]])
})

test('a run begins anew with new figures, and ends for nobody who has left', async () => {
  const { controller, clock, type, heard, leave } = start(['cat'], { initialIndex: 5 })
  type('cxat')
  await clock.advance(600)
  controller.reset()
  expect(controller.state).toMatchObject({ status: 'ready', currentIndex: 0, statistics: { totalKeyPresses: 0 } })
  expect(controller.mistakeCharPositions.size).toBe(0)
  type('cat')
  await clock.advance(100)
  heard()
  leave()
  await clock.advance(1000)
  expect(heard()).toEqual([])
})
