/*
 * Plays a held button against a fake clock and microphone: start, perhaps move the finger or leave
 * the app, then stop. The microphone, the floor and the manager's callbacks share one list of
 * events, here without times, so the tests check order and outcome. Each recording is expected to
 * end in a file, in a problem such as "too-short", or in nothing when the learner has left.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { AppState } from '#/platform/Device'
import { FakeMicrophone } from '#/platform/Microphone'
import { VoiceRecordingManager } from './VoiceRecordingManager'

function start() {
  const clock = new FakeClock(0)
  const events: string[] = []
  const tell = (event: string) => void events.push(event)
  const microphone = new FakeMicrophone(tell)
  // Does nothing until the manager subscribes; from then on hide reaches the latest listener.
  let leave = (_: AppState) => {}
  const device = {
    onState(listener: (state: AppState) => void) {
      leave = listener
      return () => {}
    },
  }
  const floor = {
    listen() {
      tell('silence')
      return () => tell('sound')
    },
  }
  const manager = new VoiceRecordingManager(microphone, floor, device, clock)
  manager.onRecorded(({ file, seconds }) => tell(`${file.name} ${seconds}''`))
  manager.onProblem(tell)
  return { clock, events, microphone, manager, hide: () => leave('hidden') }
}

// Seconds are rounded down, so half a second counts 0 and is still kept. After 40 seconds one file
// of 30 is expected, although stopRecording is called as well.
test.each([
  ['half a second', 500, ["voice_0.m4a 0''"]],
  ['2.9 seconds', 2900, ["voice_0.m4a 2''"]],
  ['longer than allowed', 40_000, ["voice_0.m4a 30''"]],
])('keeps what was said while the button was held: %s', async (_, heldMs, end) => {
  const { clock, events, manager } = start()
  await manager.startRecording(700)
  await clock.advance(heldMs)
  await manager.stopRecording()
  expect(events).toEqual(['silence', 'records', 'sound', 'is released', ...end])
  expect(manager.state).toEqual({ status: 'idle', level: 0 })
})

test('a finger more than 50 pixels up throws the recording away, unless it comes back', async () => {
  const { events, manager } = start()
  await manager.startRecording(700)
  const statusAt = (y: number) => {
    manager.handlePanUpdate(y)
    return manager.state.status
  }
  // The finger starts at 700, and smaller numbers are further up: 650 is exactly 50 away and still
  // records, 649 cancels, 651 records again. Letting go at 600 then yields "cancelled" in place of
  // a file.
  expect([650, 649, 651, 600].map(statusAt)).toEqual(['recording', 'canceling', 'recording', 'canceling'])
  await manager.stopRecording()
  expect(events.slice(2)).toEqual(['sound', 'is released', 'cancelled'])
})

test('shows how loud the learner speaks', async () => {
  const { clock, microphone, manager } = start()
  await manager.startRecording(0)
  const levels: number[] = []
  // The loop assigns each value straight to the microphone's level. The results fit a scale from
  // -40 to 0 dB, on which -10 is 30 / 40 = 0.75 and anything below -40 stays at 0.
  for (microphone.levelDb of [-160, -40, -10, 0]) {
    await clock.advance(100)
    levels.push(manager.state.level)
  }
  expect(levels).toEqual([0, 0, 0.75, 1])
})

test('nobody is recorded who has let go, left or refused before the microphone was ready', async () => {
  const { events, microphone, manager, hide } = start()
  const hold = async (meanwhile: () => unknown) => {
    // Emptied in place, because tell keeps writing to this same array.
    events.length = 0
    // Asked for before the start, so that the microphone's answer waits until meanwhile has run.
    const answer = microphone.ask()
    const started = manager.startRecording(0)
    meanwhile()
    answer()
    await started
    return events.filter((event) => !['silence', 'sound'].includes(event))
  }
  expect(await hold(() => manager.stopRecording())).toEqual(['records', 'is released', 'too-short'])
  expect(await hold(hide)).toEqual(['records', 'is released'])
  microphone.problem = 'denied'
  expect(await hold(() => manager.stopRecording())).toEqual(['denied'])
  expect(manager.state.status).toBe('idle')
})

test('who leaves the app while speaking, or says nothing, has no recording', async () => {
  const { events, microphone, manager, hide } = start()
  await manager.startRecording(0)
  hide()
  // So small a file counts as silence: "too-short" is told, whereas leaving the app tells nothing.
  microphone.bytes = 1024
  await manager.startRecording(0)
  await manager.stopRecording()
  expect(events.filter((event) => !['silence', 'sound'].includes(event))).toEqual([
    ...['records', 'is released'],
    ...['records', 'is released', 'too-short'],
  ])
})
