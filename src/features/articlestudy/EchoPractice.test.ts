/*
 * Runs the exercise against a fake clock, voice and microphone, so a minute of practice passes at
 * once and its timing can be checked to the tenth of a second. A helper builds two sentences of
 * two seconds and gathers state changes, microphone events and failures in one list, stamped with
 * the clock's time. The tests act through the public toggles, advance the clock, then compare that
 * list or the state.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { FakeMicrophone } from '#/platform/Microphone'
import { EchoPractice } from './EchoPractice'

const sentence = (start: number): ArticleSentence => ({
  sentence: `At ${start}`,
  translation: '',
  start,
  end: start + 2,
  startIndex: 0,
  endIndex: 0,
  parts: null,
})

function start({ isAllowed = true, speed = 1, isShort = false, hasTimes = true } = {}) {
  const clock = new FakeClock()
  const events: string[] = []
  const tell = (event: string) => void events.push(`${(clock.ticks() / 1000).toFixed(1)} ${event}`)
  // Reading ends 80 ms before the sentence's computed length, so the step's own wait sets the
  // pace. The status has to be COMPLETED, or the exercise would rest after the first reading.
  const voice = {
    state: { status: 'COMPLETED' as const },
    read: async () => clock.wait(2000 / speed - 80),
    stop: () => {},
  }
  const microphone = new FakeMicrophone(tell)
  if (!isAllowed) microphone.problem = 'denied'
  const settings = {
    speed,
    state: {
      speedMultiplier: '1',
      isRepeatPlay: false,
      showTranslation: true,
      highlightCollectedWords: true,
      showAutoEchoWithEcho: !isShort,
      showAutoEchoWithPlay: !isShort,
    },
  }
  // With its end at 0 the first sentence has no length; the second keeps its times.
  const practice = new EchoPractice([hasTimes ? sentence(0) : { ...sentence(0), end: 0 }, sentence(3)], 0, {
    voice,
    microphone,
    settings,
    clock,
    getLoudness: () => 0.1,
    onFailure: (what) => tell(what),
  })
  let last = ''
  practice.subscribe(() => {
    const { index, steps, stepIndex, activity } = practice.state
    const now = `${index + 1} ${steps[stepIndex]?.name ?? activity}`
    // The store also reports changes of the record, so repeats are dropped, as is the short moment
    // of practising before the steps are set.
    if (now !== last && now !== `${index + 1} practising`) tell(now)
    last = now
  })
  return { practice, clock, events, microphone }
}

test('leads through listening, recalling, speaking and comparing to the next sentence, and ends with the last', async () => {
  const { practice, clock, events } = start()
  practice.togglePractice()
  await clock.advance(60_000)
  const round = ['listen', 'echo', 'speak', 'play']
  // Hearing takes 2000 ms and speaking 2000 * 1.2 + 3000 = 5400. Each step adds 800 and each
  // sentence 1000, so the second begins at 2.8 + 2.8 + 6.2 + 6.2 + 1 = 19.0.
  expect(events.filter((event) => round.some((name) => event.endsWith(name)))).toEqual([
    ...['0.0 1 listen', '2.8 1 echo', '5.6 1 speak', '11.8 1 play'],
    ...['19.0 2 listen', '21.8 2 echo', '24.6 2 speak', '30.8 2 play'],
  ])
  expect(events.at(-1)).toBe('38.0 2 resting')
  expect(events.filter((event) => /records|released|plays/.test(event)).slice(0, 3)).toEqual([
    '5.6 records',
    '11.0 is released',
    '11.8 plays',
  ])
})

test('is shorter at a higher speed and without the steps that the learner leaves out', async () => {
  const { practice, clock, events } = start({ speed: 2, isShort: true })
  practice.togglePractice()
  await clock.advance(8000)
  // At double speed hearing takes 1000 ms and speaking 1200 + 3000 = 4200: 1.8 + 4.2 + 0.8 + 1 =
  // 7.8.
  expect(events.filter((event) => /listen|speak/.test(event))).toEqual(['0.0 1 listen', '1.8 1 speak', '7.8 2 listen'])
})

test('goes on after a sentence that nobody can find in the sound', async () => {
  const { practice, clock, events } = start({ isShort: true, hasTimes: false })
  practice.togglePractice()
  await clock.advance(7000)
  // Nothing is read and listening lasts 0 ms, which leaves the pause of 0.8 s and the 3 s of extra
  // time for speaking.
  expect(events.filter((event) => /listen|speak/.test(event))).toEqual(['0.0 1 listen', '0.8 1 speak', '5.6 2 listen'])
})

test('says that it records only once the microphone hears, and keeps what was said, however often it is stopped', async () => {
  const { practice, clock, microphone } = start()
  const allow = microphone.ask()
  void practice.toggleRecording()
  await clock.advance(1000)
  expect(practice.state.activity).toBe('preparing')
  allow()
  await expect.poll(() => practice.state.activity).toBe('recording')
  // The first call takes the recording before it awaits its end; the second finds none and returns
  // without discarding anything.
  await Promise.all([practice.toggleRecording(), practice.toggleRecording()])
  expect(practice.state.activity).toBe('resting')
  expect(practice.state.record).toBeDefined()
})

test('keeps no microphone open that gets ready after the learner has left', async () => {
  const { practice, clock, events, microphone } = start()
  const allow = microphone.ask()
  void practice.toggleRecording()
  // Resting begins a new turn, so the late recording belongs to an old one and is ended on
  // arrival.
  practice.rest()
  allow()
  await clock.advance(0)
  expect(events.slice(-2)).toEqual(['0.0 records', '0.0 is released'])
  expect(practice.state).toMatchObject({ activity: 'resting', record: undefined })
})

test('what was said in the exercise goes with it, what was recorded by hand stays', async () => {
  const { practice, clock } = start()
  void practice.toggleRecording()
  await clock.advance(1000)
  void practice.toggleRecording()
  await clock.advance(0)
  practice.toggleListening()
  expect(practice.state.record).toBeDefined()
  practice.togglePractice()
  // Speaking ends at 11.0 s, so by now the exercise has a record of its own.
  await clock.advance(12_000)
  expect(practice.state.record).toBeDefined()
  practice.togglePractice()
  expect(practice.state).toMatchObject({ activity: 'listening', record: undefined })
})

test('stops practising when the microphone is refused', async () => {
  const { practice, clock, events } = start({ isAllowed: false })
  practice.togglePractice()
  await clock.advance(60_000)
  // The microphone is asked before the speaking step is shown, so that step never appears.
  expect(events.slice(-2)).toEqual(['5.6 denied', '5.6 1 resting'])
})
