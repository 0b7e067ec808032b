/*
 * Checks that `openSound` gives the sound more time than other requests get, with answers made up
 * in place of the network.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { FilmSites } from './FilmSites'

test('the sound of a long film may take minutes to come', async () => {
  // Seconds pass as milliseconds.
  const timeout = AbortSignal.timeout.bind(AbortSignal)
  // The usual 10,000 ms shrink to 10 and the 300,000 ms for sound to 300. The 30 ms wait below
  // lies between them, so it fails under the usual limit.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => timeout(ms / 1000))
  const sendSlowly = (signal: AbortSignal) =>
    new ReadableStream({
      async start(stream) {
        // A made-up body doesn't heed the signal by itself, so the abort is passed on to it.
        signal.addEventListener('abort', () => stream.error(signal.reason))
        await wait(30)
        stream.enqueue(new TextEncoder().encode('Hello'))
        stream.close()
      },
    })
  const sites = new FilmSites((address, init) => {
    if (address === 'https://cdn.test/sound') return new Response(sendSlowly(init?.signal as AbortSignal))
    return Response.json({ data: { dash: { audio: [{ baseUrl: 'https://cdn.test/sound' }] } } })
  }, true)
  const sound = await sites.openSound('bilibili-url', 'BV1xx411c7mD?p=1&cid=1')
  expect(await sound?.text()).toBe('Hello')
})
