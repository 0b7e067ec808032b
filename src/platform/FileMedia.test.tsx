/*
 * Plays generated silence in a real video element and checks that the state of FileMedia follows
 * it. `open` builds the media on a device whose network the test switches by hand, loads a source
 * and collects the statuses from the load on. The tests give a command and mostly poll for its
 * outcome, because the element tells of its changes later, by events.
 */
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { FakeClock } from '#/base/Clock'
import { createSilence } from './createSilence'
import type { NetworkKind } from './Device'
import { FileMedia } from './FileMedia'

beforeAll(() => userEvent.click(document.body)) // browsers are silent until then

async function open(source: string | Blob = createSilence(60)) {
  let tellNetwork = (_network: NetworkKind) => {}
  const device = {
    network: 'wifi' as NetworkKind,
    onNetwork(listener: typeof tellNetwork) {
      tellNetwork = listener
      return () => {}
    },
  }
  const changeNetwork = (network: NetworkKind) => {
    // Set before the listener is told, since FileMedia also reads the field itself when it decides
    // whether to open the file again.
    device.network = network
    tellNetwork(network)
  }
  const media = new FileMedia(device, new FakeClock())
  onTestFinished(() => media.close())
  const statuses: string[] = []
  media.subscribe(() => {
    // A run of `timeupdate` events leaves one entry, so a second `completed` would mean that the
    // state had left it and come back.
    if (media.state.status !== statuses.at(-1)) statuses.push(media.state.status)
  })
  await media.load(source)
  return { media, statuses, changeNetwork }
}

/** One that isn't a file of the phone. */
const toAddress = (file: Blob) =>
  new Promise<string>((resolve) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.readAsDataURL(file)
  })

const status = (media: FileMedia) => expect.poll(() => media.state.status)

test('is at rest when it is loaded, ends once, and plays on from where the learner puts it then', async () => {
  const { media, statuses } = await open()
  expect(media.state).toMatchObject({ status: 'paused', positionMs: 0, durationMs: 60_000 })
  // Leaves 200 ms of the 60 s, so the real end comes soon.
  media.seek(59_800)
  await media.play()
  await status(media).toBe('completed')
  expect(statuses.filter((name) => name === 'completed')).toHaveLength(1)
  media.seek(30_000)
  // The end has paused the element, so once it has moved away from there #follow finds it paused
  // and no longer ended.
  await status(media).toBe('paused')
  await media.play()
  await status(media).toBe('playing')
  expect(Math.floor(media.positionMs / 1000)).toBe(30)
  media.seek(60_000)
  await status(media).toBe('completed')
  await media.play()
  await status(media).toBe('playing')
  // An ended element starts from 0 when it is played, so it can be neither at 60 s nor at the 30 s
  // of before.
  expect(media.positionMs).toBeLessThan(30_000)
})

test('is silent while it is held, and goes on unless it was paused meanwhile', async () => {
  const { media } = await open()
  await media.play()
  await status(media).toBe('playing')
  media.hold(true)
  await expect.poll(() => media.surface.paused).toBe(true)
  expect(media.state.status).toBe('playing')
  media.hold(false)
  await expect.poll(() => media.surface.paused).toBe(false)
  // The pause falls inside the hold, so letting go must not start the element again.
  media.hold(true)
  media.pause()
  media.hold(false)
  await status(media).toBe('paused')
  expect(media.surface.paused).toBe(true)
})

test('a file that breaks off in a tunnel goes on where it stood', async () => {
  // A `blob:` address counts as a file on the phone and fails at once when it breaks. Only another
  // address, here a `data:` one, gets to wait for the network.
  const { media, changeNetwork } = await open(await toAddress(createSilence(60)))
  media.seek(20_000)
  await media.play()
  await status(media).toBe('playing')
  changeNetwork('none')
  // Listeners run within `dispatchEvent`, so the status can be checked without polling. The
  // network has to be gone by now, or #resume would open the file again at once.
  media.surface.dispatchEvent(new Event('error'))
  expect(media.state.status).toBe('waiting')
  // While the file is away, pausing and playing leave the element alone and only switch between
  // `paused` and `waiting`.
  media.pause()
  expect(media.state.status).toBe('paused')
  void media.play()
  expect(media.state.status).toBe('waiting')
  changeNetwork('mobile')
  await status(media).toBe('playing')
  expect(Math.floor(media.positionMs / 1000)).toBe(20)
})

test('says that a damaged file is unreadable, and is used for the next one', async () => {
  const { media } = await open()
  await expect(media.load(new Blob(['no sound at all']))).rejects.toMatchObject({ code: 'unreadable' })
  expect(media.state).toMatchObject({ status: 'failed', positionMs: 0, durationMs: undefined })
  // The next load aborts this one, which ends its wait in #open without an error. So `late`
  // resolves, and the length stays that of the 3 s file.
  const late = media.load(createSilence(5))
  await media.load(createSilence(3))
  await late
  expect(media.state.durationMs).toBe(3000)
})
