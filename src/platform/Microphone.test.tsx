/*
 * Runs the real recorder on a made-up stream: `getUserMedia` is replaced, so that a tone of known
 * level or a refusal reaches `BrowserMicrophone`, and the outcome is compared with it.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { BrowserMicrophone } from './Microphone'

beforeAll(() => userEvent.click(document.body)) // browsers are silent until then

/** A room with a tone in it, which is so loud at its peak. */
function fill(levelDb: number) {
  const context = new AudioContext()
  const room = new MediaStreamAudioDestinationNode(context)
  const tone = new OscillatorNode(context)
  // The oscillator swings between -1 and 1, so the gain is the peak: -6 dBFS gives 10 ** (-6 /
  // 20), about 0.5.
  tone.connect(new GainNode(context, { gain: 10 ** (levelDb / 20) })).connect(room)
  tone.start()
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(room.stream)
  return room.stream
}

test.each([-6, -35])(
  'hears a tone of %d dBFS as loud as it is, records it and lets go of the microphone',
  async (levelDb) => {
    const stream = fill(levelDb)
    const take = await new BrowserMicrophone().record()
    if (!take.ok) throw new Error(take.error)
    // Until the tone reaches the analyser its samples are zero and the level is -160, hence the
    // polling.
    await expect.poll(() => Math.round(take.value.level())).toBe(levelDb)
    const { data } = await take.value.end()
    expect(data.type).toMatch(/^audio\/mp4/)
    expect(data.size).toBeGreaterThan(0)
    expect(stream.getTracks().map(({ readyState }) => readyState)).toEqual(['ended'])
  },
)

test.each([
  ['NotAllowedError', 'denied'],
  ['NotFoundError', 'failed'],
])('tells what the learner has refused from what is missing: %s', async (name, problem) => {
  // The name of the exception alone decides between the two problems.
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('', name))
  expect(await new BrowserMicrophone().record()).toEqual({ ok: false, error: problem })
})
