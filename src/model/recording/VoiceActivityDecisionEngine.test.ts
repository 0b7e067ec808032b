/*
 * Checks when the engine reports an event, and how loud it wants a voice to be. Each case is a
 * list of levels with durations, which hear plays to a new engine in steps of 100 ms; time runs on
 * from part to part.
 */
import { expect, test } from 'vitest'
import { VoiceActivityDecisionEngine } from './VoiceActivityDecisionEngine'

const loud = -10
/**
 * Over the silence threshold of -38, but under the start threshold of -32: it can't begin speech,
 * yet it keeps speech going.
 */
const between = -35
const quiet = -50

/** Feeds a level each 100 ms and tells what happened when. */
function hear(parts: readonly (readonly [levelDb: number, ms: number])[], { isSounding = false } = {}) {
  const engine = new VoiceActivityDecisionEngine()
  const events: string[] = []
  let elapsedMs = 0
  for (const [amplitudeDb, ms] of parts)
    for (const end = elapsedMs + ms; elapsedMs < end; ) {
      elapsedMs += 100
      const event = engine.process({ amplitudeDb, elapsedMs, isSounding })
      if (event) events.push(`${elapsedMs} ${event}`)
    }
  return { engine, events }
}

test.each([
  [
    'a word and silence',
    [
      [loud, 300],
      [quiet, 2000],
    ],
    ['300 speechStarted', '400 speechEnded', '1300 silenceFinalize'],
  ],
  [
    'a click',
    [
      [loud, 200],
      [quiet, 100],
      [loud, 200],
      [between, 100],
      [loud, 200],
    ],
    [],
  ],
  [
    'a pause for breath, and a low voice after it',
    [
      [loud, 1000],
      [quiet, 800],
      [between, 500],
      [quiet, 1000],
    ],
    ['300 speechStarted', '1100 speechEnded', '2400 speechEnded', '3300 silenceFinalize'],
  ],
  ['somebody who goes on and on', [[loud, 40_000]], ['300 speechStarted', '30300 maxDuration']],
] as const)('%s', (_, parts, events) => {
  expect(hear(parts).events).toEqual(events)
})

// Ten quiet samples make the noise floor, so in the noisy room the first second settles it and the
// later -50 no longer counts: -40 + 12 = -28. For -50 alone the sum is -38, and the minimum of -32
// wins.
test.each([
  ['nothing yet', [], -32],
  ['a quiet room', [[-50, 2000]], -32],
  [
    'a noisy room',
    [
      [-40, 1000],
      [-50, 5000],
    ],
    -28,
  ],
  ['noise that is no silence', [[-37, 2000]], -32],
] as const)('after %s a voice has to be as loud as %j', (_, parts, thresholdDb) => {
  expect(hear(parts).engine.currentSpeechStartThresholdDb).toBeCloseTo(thresholdDb)
})

test('the coach, who comes back through the air, is nobody who speaks; a learner who speaks up is', () => {
  // While the phone sounds, 10 dB are added: -32 + 10 = -22.
  expect(hear([[-25, 5000]], { isSounding: true }).events).toEqual([])
  expect(hear([[-15, 300]], { isSounding: true }).events).toEqual(['300 speechStarted'])
})
