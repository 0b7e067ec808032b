/*
 * Plays a real MP3 in a real browser and checks how the promise of `play` settles: true at the
 * end, false when stopped or replaced, rejected when unreadable. The recording is fetched once and
 * shared by the tests, while each test makes its own player.
 */
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { BrowserSoundPlayer } from './SoundPlayer'

const address = '/assets/voice/correct_sound.mp3'
let file: Blob

beforeAll(async () => {
  file = await (await fetch(address)).blob()
  await userEvent.click(document.body) // browsers are silent until then
})

test('plays addresses and files to their end', async () => {
  const player = new BrowserSoundPlayer()
  expect(await player.play(address)).toBe(true)
  expect(await player.play(file, { speed: 2 })).toBe(true)
})

test('a sound that is still coming is heard before its end is there', async () => {
  const { readable, writable } = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>()
  let isHeard = false
  const onStart = () => {
    isHeard = true
  }
  // Not awaited here: it settles only after the stream below has been closed.
  const isWhole = new BrowserSoundPlayer().play(readable, { onStart })
  const writer = writable.getWriter()
  const bytes = new Uint8Array(await file.arrayBuffer())
  // The rest is held back until `onStart` has come, so these 5000 bytes alone must have started
  // the sound.
  await writer.write(bytes.slice(0, 5000))
  await expect.poll(() => isHeard).toBe(true)
  await writer.write(bytes.slice(5000))
  await writer.close()
  expect(await isWhole).toBe(true)
})

test('where no sound can be played that is still coming, it is heard when it is there', async () => {
  const { MediaSource } = window
  // Deleted rather than set to undefined, because the player asks with `in` whether it exists.
  Reflect.deleteProperty(window, 'MediaSource')
  onTestFinished(() => void Object.assign(window, { MediaSource }))
  expect(await new BrowserSoundPlayer().play(file.stream())).toBe(true)
})

test('a new sound ends the one before; stopping ends both', async () => {
  const player = new BrowserSoundPlayer()
  const first = player.play(file)
  // Aborts the first turn while that call still waits for its source, so it resolves to false
  // without touching this sound.
  const second = player.play(file)
  expect(await first).toBe(false)
  player.stop()
  expect(await second).toBe(false)
})

test.each([
  ['a damaged file', () => new Blob(['no sound at all'])],
  ['a missing one', () => '/assets/voice/none.mp3'],
  ['a stream that breaks off', () => new ReadableStream({ pull: (controller) => controller.error(new Error('lost')) })],
])('says that %s is unreadable', async (_, sound) => {
  await expect(new BrowserSoundPlayer().play(sound())).rejects.toMatchObject({ code: 'unreadable' })
})
