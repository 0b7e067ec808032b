/*
 * Checks how small files are fetched with retries, using prepared answers, files in memory and a
 * clock that the test moves by hand. Each attempt takes the next answer from the list, so its
 * order decides which attempt succeeds.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { HttpManager } from '#/data/http/HttpManager'
import { FakeFiles } from '#/platform/Files'
import { FileFetcher } from './FileFetcher'

/**
 * Pads to 51 letters, enough to count as a valid file, which the 9 letters of 'too short' are not.
 */
const long = (text: string) => text.padEnd(51, '.')

/** @param answers what each download brings: a text, or nothing when the connection breaks. */
function start(answers: (string | undefined)[]) {
  const files = new FakeFiles()
  const clock = new FakeClock()
  const http: Pick<HttpManager, 'downloadFile'> = {
    downloadFile: async (_, write) => {
      const text = answers.shift()
      const body = new ReadableStream({
        start(controller) {
          controller.enqueue(new TextEncoder().encode(text))
          if (text === undefined) controller.error(new Error('broken'))
          else controller.close()
        },
      })
      // A short text is written without error and yields 200 too, so only the check of the scratch
      // file can reject it.
      return write(body).then(
        () => ({ code: 200 }),
        () => ({ code: -2 }),
      )
    },
  }
  return { fetcher: new FileFetcher(http, files, clock), files, clock }
}

const text = async (files: FakeFiles, path: string) => (await files.read(path)).text()

test('a download is tried three times, a second apart', async () => {
  const { fetcher, files, clock } = start([undefined, 'too short', long('sound')])
  const path = fetcher.downloadFile('a', { cacheFilePath: 'a.mp3' })
  // Attempts run at 0, 1000 and 2000 ms, so at 1999 two have failed and the third still waits.
  await clock.advance(1999)
  expect(await files.list('a')).toEqual([])
  await clock.advance(1)
  expect(await path).toBe('a.mp3')
  expect(await text(files, 'a.mp3')).toBe(long('sound'))
  expect([...files.files.keys()]).toEqual(['a.mp3'])
})

test('an older file stays until a whole new one is there', async () => {
  // The first call uses up three answers; the fourth is for the second call, which needs no pause.
  const { fetcher, files, clock } = start([undefined, 'too short', undefined, long('new')])
  await files.write('a', 'old')
  const failed = fetcher.downloadFile('x', { cacheFilePath: 'a' })
  await clock.advance(2000)
  expect(await failed).toBeUndefined()
  expect([...files.files.keys()]).toEqual(['a'])
  expect(await text(files, 'a')).toBe('old')

  await fetcher.downloadFile('x', { cacheFilePath: 'a' })
  expect(await text(files, 'a')).toBe(long('new'))
})
