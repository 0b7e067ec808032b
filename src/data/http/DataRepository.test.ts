/*
 * Runs the repository on in-memory files, a clock advanced by hand and a scripted HTTP client, all
 * put together by start(). Each download takes the next entry of answers, so the order of that
 * list is the order of the attempts, while get and post share one fixed answer. What goes out is
 * kept in uploads and asked for the tests to compare.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeFiles } from '#/platform/Files'
import { DataRepository } from './DataRepository'
import type { HttpManager } from './HttpManager'
import type { ResultData } from './ResultData'

/**
 * Long enough to pass for a whole file, which the nine characters of 'too short' are not.
 */
const long = (text: string) => text.padEnd(51, '.')

/** @param answers what each download brings: a text, or nothing when the connection breaks. */
function start(answers: (string | undefined)[] = [], config: ResultData = { code: -2 }) {
  const files = new FakeFiles()
  const clock = new FakeClock()
  const uploads: { path: string; form: FormData; file: File }[] = []
  const asked: unknown[] = []
  const http: Pick<HttpManager, 'get' | 'post' | 'uploadFile' | 'downloadFile'> = {
    get: async (...question) => {
      asked.push(question)
      return config
    },
    post: async (...question) => {
      asked.push(question)
      return config
    },
    uploadFile: async (path, form) => {
      uploads.push({ path, form, file: form.get('file') as File })
      return { code: 200 }
    },
    downloadFile: async (_, write) => {
      // An empty list gives undefined too, so a download beyond the script breaks as well.
      const text = answers.shift()
      const body = new ReadableStream({
        start(controller) {
          // encode(undefined) gives no bytes, so a broken download fails without having delivered
          // any.
          controller.enqueue(new TextEncoder().encode(text))
          if (text === undefined) controller.error(new Error('broken'))
          else controller.close()
        },
      })
      // A failed write must become a code, not a rejection: the repository awaits this call
      // outside its try block.
      return write(body).then(
        () => ({ code: 200 }),
        () => ({ code: -2 }),
      )
    },
  }
  const asset = JSON.stringify({ code: 200, result: { from: 'the app' } })
  const repository = new DataRepository(http, files, clock, async () => asset)
  return { repository, files, clock, uploads, asked }
}

const text = async (files: FakeFiles, path: string) => (await files.read(path)).text()

test('a download is tried three times, a second apart', async () => {
  const { repository, files, clock } = start([undefined, 'too short', long('sound')])
  const path = repository.downloadFile('a', { cacheFilePath: 'a.mp3' })
  // The attempts run at 0, 1000 and 2000 ms. At 1999 two have failed and cleared their scratch
  // file away.
  await clock.advance(1999)
  expect(await files.list('a')).toEqual([])
  await clock.advance(1)
  expect(await path).toBe('a.mp3')
  expect(await text(files, 'a.mp3')).toBe(long('sound'))
  expect([...files.files.keys()]).toEqual(['a.mp3'])
})

test('an older file stays until a whole new one is there', async () => {
  // The first call uses up three entries; the fourth is left for the call below, which succeeds at
  // its first attempt and needs no clock.
  const { repository, files, clock } = start([undefined, 'too short', undefined, long('new')])
  await files.write('a', 'old')
  const failed = repository.downloadFile('x', { cacheFilePath: 'a' })
  await clock.advance(2000)
  expect(await failed).toBeUndefined()
  expect([...files.files.keys()]).toEqual(['a'])
  expect(await text(files, 'a')).toBe('old')

  await repository.downloadFile('x', { cacheFilePath: 'a' })
  expect(await text(files, 'a')).toBe(long('new'))
})

test('the configuration comes from the API, else from the app', async () => {
  expect(await start([], { code: 200, result: { from: 'the API' } }).repository.getAppConfigInfo()).toEqual({
    from: 'the API',
  })
  expect(await start().repository.getAppConfigInfo()).toEqual({ from: 'the app' })
})

test('uploads name their files as the server knows them', async () => {
  const { repository, files, uploads } = start()
  await files.write('voice/b.M4A', 'sound')
  await repository.uploadFile('voice/b.M4A')
  await repository.uploadImage(new File(['picture'], 'C.JPG'))
  await repository.uploadRecording('voice/b.M4A')
  // The recording's name is a digest of b.M4A, without its folder, followed by the extension with
  // its case kept. The plain upload sends no startBytes.
  expect(uploads.map(({ path, form, file }) => [path, file.name, form.get('startBytes')])).toEqual([
    ['/v1/upload', '/b.M4A', null],
    ['/v1/app/image/upload', 'C.JPG', '0'],
    ['/v1/app/recording/upload', '0ba43136f5fbc8f4d1edafe695bb2de6.M4A', '0'],
  ])
  expect(await uploads[2]?.file.text()).toBe('sound')
})

test('asks for the leave to upload, and reports whether the app is seen without troubling the learner', async () => {
  const { repository, asked } = start([], { code: 200, result: { exists: true } })
  expect(await repository.getUploadCredential('mp3', 'the hash', 'the type')).toEqual({ exists: true })
  await repository.recordAppStatus(2)
  expect(asked).toEqual([
    ['/v1/app/upload/credential', { params: { type: 'the type', fileExt: 'mp3', hash: 'the hash' } }],
    ['/v1/app/recordAppStatus', { params: { status: 2 }, showError: false }],
  ])
})
