/*
 * Lets the test speak for a film's site: `say` posts news from inside the frame, and `told`
 * collects the commands that FrameMedia sends there. The player's format is plain, so both can be
 * compared as text. The clock stands still until a test advances it, which makes the time given to
 * a player exact. A load ends only after the page is there and has said `isReady`, so the tests
 * say that before they await it.
 */
import { expect, onTestFinished, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { parseJson } from '#/base/json'
import type { NetworkKind } from './Device'
import { FrameMedia } from './FrameMedia'
import type { FrameNews, FramePlayer } from './framePlayers'

/** Tells its news as they are. */
const player: FramePlayer = {
  name: 'Film',
  tag: 'Film',
  options: {},
  greeting: 'hello',
  wishes: [],
  speeds: [0.25, 0.5, 1, 1.25, 1.5, 2],
  // `seek` with 9000 becomes `seek 9000`; playing and pausing come with a 0, hence `play 0`.
  say: (command, value) => `${command} ${value}`,
  read: (message) => parseJson(String(message)) as FrameNews,
}
/**
 * From the app's own origin, because the test reaches into the frame's document and window, which
 * a browser refuses for other origins.
 */
const anyPage = `${location.origin}/icons/favicon.svg`

/** The page in the frame does what the test says, and remembers what it was told. */
async function open(positionMs = 0) {
  const clock = new FakeClock()
  const listeners = new Set<() => void>()
  const device = {
    network: 'wifi' as NetworkKind,
    onNetwork(listener: (network: NetworkKind) => void) {
      // A function of its own for each registration, so that ending one leaves the others in
      // place.
      const tell = () => listener(device.network)
      listeners.add(tell)
      return () => listeners.delete(tell)
    },
  }
  const media = new FrameMedia(player, device, clock)
  document.body.append(media.surface)
  onTestFinished(() => {
    media.close()
    media.surface.remove()
  })
  const told: string[] = []
  // Looked up at each use, since after a tunnel there may be another page or frame.
  const getFrame = () => media.surface.querySelector('iframe')
  /** Begins to listen, once the page is there whole: a site is given time from then on. */
  const listen = async () => {
    const look = () => {
      const { contentType, readyState } = getFrame()?.contentDocument ?? {}
      // A new frame first holds an empty HTML document that is `complete` as well, so the type has
      // to be checked along with the state.
      return `${contentType} ${readyState}`
    }
    await expect.poll(look).toBe('image/svg+xml complete')
    // The greeting is left out, so that `told` holds commands only. The listener goes with its
    // page, so `listen` is called again after a new load.
    getFrame()?.contentWindow?.addEventListener('message', ({ data }) => data !== 'hello' && told.push(data))
  }
  const say = (news: FrameNews) => {
    const page = getFrame()?.contentWindow as unknown as { eval(script: string): void }
    // Run inside the frame, so that the message has the frame's window as its source. The inner
    // `stringify` makes the text that `read` parses, the outer one turns it into a literal for the
    // script.
    page.eval(`parent.postMessage(${JSON.stringify(JSON.stringify(news))}, '*')`)
  }
  // Not awaited, since the test has yet to speak for the page. It is returned inside an object,
  // because an async function would wait for a bare promise.
  const isLoaded = media.load(anyPage, positionMs)
  await listen()
  const changeNetwork = (network: NetworkKind) => {
    device.network = network
    // Goes through a copy, as a listener may end its registration or add another while it is told.
    for (const tell of [...listeners]) tell()
  }
  return { clock, media, told, say, listen, isLoaded, changeNetwork }
}

const status = (media: FrameMedia) => expect.poll(() => media.state.status)

async function openAndPlay() {
  const opened = await open()
  opened.say({ isReady: true, durationMs: 60_000 })
  await opened.isLoaded
  // Awaited only after the film has said that it plays, as that is the answer `play` waits for.
  const isHeard = opened.media.play()
  opened.say({ status: 'playing', positionMs: 0 })
  await isHeard
  return opened
}

test('a film that was never started goes to its place when it is, and not before', async () => {
  const { media, told, say, isLoaded } = await open(5000)
  // The player offers 1.5 and 2 but nothing between them; 1.75 lies midway and becomes 2.
  media.setSpeed(1.75)
  say({ isReady: true })
  await isLoaded
  media.seek(9000)
  say({ positionMs: 0 }) // where the player stands until then
  const isHeard = media.play()
  // The 5000 of the load never goes out: the later place has taken over, and nothing is sent
  // before `play`.
  await expect.poll(() => told).toEqual(['speed 2', 'seek 9000', 'play 0'])
  expect(media.state).toMatchObject({ status: 'paused', positionMs: 9000 })
  say({ status: 'playing', positionMs: 9010 })
  await isHeard
  expect(media.state).toMatchObject({ status: 'playing', positionMs: 9010 })
})

test('what a player still tells of the time before a command is not believed', async () => {
  const { clock, media, told, say } = await openAndPlay()
  media.seek(30_000)
  // 2000 is far from the 30,000 just asked for, so it is taken as old. 30,020 is near enough to be
  // believed, but the `paused` that comes with it has to wait.
  say({ positionMs: 2000 })
  say({ status: 'paused', positionMs: 30_020 })
  await expect.poll(() => media.state.positionMs).toBe(30_020)
  expect(media.state.status).toBe('playing')
  await clock.advance(1300)
  expect(media.state.status).toBe('paused') // it has had time enough to hear it

  told.length = 0
  media.seek(10_000)
  // The film was paused before the seek, so it has to be stopped again and the state stays
  // `paused`.
  say({ status: 'playing', positionMs: 10_000 }) // seeking starts some players
  await expect.poll(() => told).toEqual(['seek 10000', 'pause 0'])
  expect(media.state.status).toBe('paused')
})

test("the film's own buttons are the learner's, too", async () => {
  const { clock, media, say } = await openAndPlay()
  // Moves well past the `play` command; sooner, a `paused` would be taken for old news and not for
  // the film's own button.
  await clock.advance(2000)
  say({ status: 'paused', positionMs: 2000 })
  await status(media).toBe('paused')
  say({ status: 'playing' })
  await status(media).toBe('playing')
  await clock.advance(500)
  // The last news said 2000, and 500 ms have passed while it plays: the position runs on between
  // the news.
  expect(media.positionMs).toBe(2500)
})

test('a film that has ended can be sent back to its beginning, and rests there', async () => {
  const { clock, media, told, say } = await openAndPlay()
  await clock.advance(2000)
  say({ positionMs: 60_000 })
  say({ status: 'completed' })
  await status(media).toBe('completed')
  told.length = 0
  media.seek(0)
  // Old news from before the seek, which must not bring `completed` back.
  say({ status: 'completed', positionMs: 60_000 })
  say({ positionMs: 0 })
  await expect.poll(() => told).toEqual(['seek 0'])
  // Time enough for a held-back status to count or for the position to run on; neither may happen.
  await clock.advance(5000)
  expect(media.state).toMatchObject({ status: 'paused', positionMs: 0 })
})

test('a site that is silent has failed after five seconds, and so has a film that it does not play', async () => {
  const silent = await open()
  // Comes from the test's own window and not from the frame. If it counted, the load would
  // succeed.
  window.postMessage(JSON.stringify({ isReady: true }), '*') // others may say what they like
  // Set up before the clock moves, so that the rejection finds somebody waiting for it.
  const failure = expect(silent.isLoaded).rejects.toThrow('silent')
  await silent.clock.advance(5000)
  await failure
  expect(silent.media.state.status).toBe('failed')

  const refusing = await open()
  refusing.say({ status: 'failed' })
  await expect(refusing.isLoaded).rejects.toThrow('this film')
})

test('a film that breaks off in a tunnel goes on after it, where it stood', async () => {
  const { media, told, say, listen, changeNetwork } = await openAndPlay()
  say({ positionMs: 7000 })
  await expect.poll(() => media.state.positionMs).toBe(7000)
  // Has to come before the `failed`, which ends in `waiting` only because there is no network.
  changeNetwork('none')
  say({ status: 'failed' })
  await status(media).toBe('waiting')
  told.length = 0
  changeNetwork('wifi')
  await listen()
  say({ isReady: true })
  // The new page knows nothing of the old one, so it gets speed, place and `play` again, without
  // the learner doing anything.
  await expect.poll(() => told).toEqual(['speed 1', 'seek 7000', 'play 0'])
  say({ status: 'playing', positionMs: 7000 })
  await status(media).toBe('playing')
})
