import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { AppState } from '#/platform/Device'
import { FakeMicrophone } from '#/platform/Microphone'
import { VoiceActivityRecordingManager } from './VoiceActivityRecordingManager'

function start() {
  const clock = new FakeClock(0)
  const events: string[] = []
  const actions: Readonly<Record<string, unknown>>[] = []
  const tell = (event: string) => void events.push(`${clock.ticks()} ${event}`)
  const microphone = new FakeMicrophone(tell)
  const listeners = new Set<(state: AppState) => void>()
  const device = {
    state: 'resumed' as AppState,
    onState(listener: (state: AppState) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    become(state: AppState) {
      this.state = state
      for (const listener of [...listeners]) listener(state)
    },
  }
  const floor = {
    isSounding: false,
    listen() {
      tell('silence')
      return () => {}
    },
  }
  // Drops the event's name and keeps the properties, whose action tells the steps apart.
  const analytics = { track: (_: string, properties = {}) => void actions.push(properties) }
  const manager = new VoiceActivityRecordingManager(microphone, floor, device, analytics, clock)
  manager.onRecorded(({ file, seconds }) => tell(`${file.name} ${seconds}''`))
  manager.onProblem(tell)
  const say = async (levelDb: number, ms: number) => {
    microphone.levelDb = levelDb
    await clock.advance(ms)
  }
  return { clock, events, actions, microphone, device, floor, manager, say }
}

test('makes a recording of each thing that is said, and listens again after each', async () => {
  const { events, manager, say } = start()
  manager.startListening()
  manager.startListening() // more than one may want it
  for (const _ of [1, 2]) {
    await say(-50, 1000)
    await say(-10, 800)
    // With -60 dB as the quietest level, -10 gives 50 / 60 = 0.83.
    expect(manager.state).toEqual({ status: 'speechActive', level: expect.closeTo(0.83) })
    await say(-50, 1400)
  }
  // The voice begins after 1000, so its third loud sample falls on 1300. The first quiet one comes
  // at 1900, and 900 ms later the take ends: 2800 ms, rounded down to 2 seconds. After a pause of
  // 400 ms the next take begins at 3200, which also names its file.
  expect(events).toEqual([
    ...['0 records', '1300 silence', '2800 is released', "2800 vad_voice_0.m4a 2''"],
    ...['3200 records', '4500 silence', '6000 is released', "6000 vad_voice_3200.m4a 2''", '6400 records'],
  ])
})

test('keeps nothing of a silent half-minute, nor of a sound without a voice in it', async () => {
  const { events, actions, microphone, manager, say } = start()
  manager.startListening()
  await say(-50, 30_000)
  // Speech lasts from 30700 to 32000 here, more than the 700 ms needed, so it is the size that
  // gets the segment discarded.
  microphone.bytes = 1024
  await say(-10, 1000)
  await say(-50, 1500)
  expect(events.filter((event) => event.includes('m4a'))).toEqual([])
  expect(actions.map(({ action }) => action)).toEqual([
    ...['listening_started', 'silent_segment_rotated'],
    ...[
      'listening_started',
      'speech_started',
      'speech_ended',
      'silence_finalize',
      'segment_discarded',
      'fallback_manual',
    ],
    'listening_started',
  ])
  expect(actions[1]).toMatchObject({ reason: 'max_listening_silence', duration_ms: 30_000, speech_ms: 0 })
})

test('who leaves the app is not heard, and is heard again on coming back', async () => {
  const { events, microphone, device, manager, say } = start()
  manager.startListening()
  await say(-10, 1000)
  device.become('hidden')
  await say(-50, 5000)
  device.become('resumed')
  const answer = microphone.ask()
  // Leaving raises the manager's turn before the answer arrives. The take that comes then belongs
  // to an old turn and is ended at once, hence two entries at 6000.
  device.become('hidden') // while the microphone gets ready
  answer()
  await say(-10, 5000)
  manager.stopListening('dispose')
  device.become('resumed')
  await say(-10, 5000)
  expect(events).toEqual([...['0 records', '300 silence', '1000 is released'], ...['6000 records', '6000 is released']])
  expect(manager.state.status).toBe('idle')
})

test('gives up when the microphone is refused, until it is asked again', async () => {
  const { clock, events, microphone, manager } = start()
  microphone.problem = 'denied'
  manager.startListening()
  // Giving up also unsubscribes from the device, so nothing tries again during this minute, and
  // the next startListening isn't turned away as a repeated one.
  await clock.advance(60_000)
  expect([events, manager.state.status]).toEqual([['0 denied'], 'disabled'])
  microphone.problem = undefined
  manager.startListening()
  await clock.advance(100)
  expect(manager.state.status).toBe('listening')
})
