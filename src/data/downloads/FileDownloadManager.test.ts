import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type Backend, startBackend } from '#/../backend/server'
import type { Behaviour } from '#/../backend/TestControl'
import { FakeClock } from '#/base/Clock'
import { refusal } from '#/base/Outcome'
import { ApiRequests } from '#/data/http/ApiRequests'
import { FailureNotices } from '#/data/http/FailureNotices'
import { HttpManager } from '#/data/http/HttpManager'
import type { NetworkKind } from '#/platform/Device'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { FileDownloadManager } from './FileDownloadManager'
import type { Road } from './PartialDownloads'

const folder = mkdtempSync(join(tmpdir(), 'tavrino-downloads-'))
const path = 'documents/words.zip'
const half = 1_000_000
const oldWords = 'old words'.repeat(half / 4.5)
const newWords = 'new words'.repeat(half / 4.5)
let backend: Backend
let files: FakeFiles
let preferences: FakePreferences
let changes = 0
/** The requests of earlier tests. */
let before: number

beforeAll(async () => {
  backend = await startBackend({ app: folder })
})
afterAll(async () => {
  await backend.close()
  rmSync(folder, { recursive: true })
})
beforeEach(() => {
  files = new FakeFiles()
  preferences = new FakePreferences()
  publish(oldWords)
  before = backend.received('GET /words.zip').length
})

/** The tabs wait for each other, but not for one that has ended. */
let lastWork: Promise<unknown> = Promise.resolve()
function exclusively(_: string, work: () => Promise<boolean>): Promise<boolean> {
  const result = lastWork.then(work)
  lastWork = result
  return result
}

function publish(text: string) {
  const file = join(folder, 'words.zip')
  writeFileSync(file, text)
  utimesSync(file, 0, ++changes) // else two versions of the same second would look alike
}

/**
 * Starts the app on the same phone.
 *
 * @param isEnding ends it at the first pause.
 * @param forbidsCondition is for hosts that refuse a request with "If-Range".
 */
function start({ isEnding = false, forbidsCondition = false } = {}) {
  const pauses: number[] = []
  const listeners: ((network: NetworkKind) => void)[] = []
  const session = { token: 'the token', bearer: async () => null, logout: async () => {} }
  const http: Road = new HttpManager(
    new ApiRequests({ baseUrl: `${backend.url}/api`, bffBaseUrl: `${backend.url}/bff` }, { data: {} }, session),
    new FailureNotices(session, { state: { sprintf: (key) => key } }, () => {}),
    { network: 'wifi' },
    new FakeClock(),
  )
  const guarded: Road = {
    open: async (url, options) =>
      options?.headers?.['If-Range'] ? refusal({ code: -2, failureKind: 'connectionError' }) : http.open(url, options),
  }
  const app = {
    http: forbidsCondition ? guarded : http,
    files,
    preferences,
    clock: {
      wait: async (pauseMs: number) => {
        pauses.push(pauseMs)
        if (isEnding) await new Promise(() => {})
      },
    },
    network: {
      onNetwork: (listener: (network: NetworkKind) => void) => {
        listeners.push(listener)
        return () => {}
      },
    },
    config: { serverConfig: { audioUrl: backend.url } },
  }
  const downloads = new FileDownloadManager(app, isEnding ? (_, work) => work() : exclusively)
  const changeNetwork = (network: NetworkKind) => {
    for (const listener of listeners) listener(network)
  }
  return { downloads, pauses, changeNetwork }
}

const text = async () => (await files.read(path)).text()
const fetched = () => backend.received('GET /words.zip').slice(before)

test.each([
  ['', false],
  [' at a host that forbids the condition', true],
])('goes on where it stood when the app had ended%s', async (_, forbidsCondition) => {
  backend.behave('GET /words.zip', { breakAfter: half, times: 1 })
  const ended = start({ isEnding: true })
  void ended.downloads.downloadFile('words.zip', { savePath: path })
  await vi.waitFor(() => expect(ended.pauses).toHaveLength(1))
  expect([...files.files.keys()]).toEqual([`${path}.part`])

  backend.behave('GET /words.zip', { delayMs: 50, times: 1 })
  const { downloads } = start({ forbidsCondition })
  const progress: number[] = []
  downloads.initialize()
  const onProgress = (fraction: number) => progress.push(fraction)
  expect(await downloads.downloadFile('/words.zip', { savePath: path, onProgress })).toBe(path)

  expect(await text()).toBe(oldWords)
  expect(progress[0]).toBeGreaterThan(0.4)
  expect(progress.at(-1)).toBe(1)
  expect(fetched().map(({ headers }) => [headers.range, headers['if-range']])).toEqual([
    [undefined, undefined],
    [expect.stringMatching(/^bytes=\d{6,}-$/), forbidsCondition ? undefined : expect.any(String)],
  ])
  expect([...files.files.keys()]).toEqual([path])
  expect(preferences.keys()).toEqual([`file_metadata_${path}`])
})

test.each([
  ['when the server decides', false],
  ['when only the answer tells', true],
])('never joins the pieces of two versions, %s', async (_, forbidsCondition) => {
  backend.behave('GET /words.zip', { breakAfter: half, times: 1 })
  const ended = start({ isEnding: true })
  void ended.downloads.downloadFile('words.zip', { savePath: path })
  await vi.waitFor(() => expect(ended.pauses).toHaveLength(1))

  publish(newWords)
  const { downloads, pauses } = start({ forbidsCondition })
  await downloads.downloadFile('words.zip', { savePath: path })
  expect(await text()).toBe(newWords)
  expect(pauses).toHaveLength(forbidsCondition ? 2 : 0)
})

test('a good file stays until a whole newer one is there', async () => {
  const { downloads } = start()
  expect(await downloads.getFilePath('words.zip', path)).toEqual({ path, isUpdated: true })
  expect(await downloads.getFilePath('words.zip', path)).toEqual({ path, isUpdated: false })

  publish(newWords)
  const repair = backend.behave('GET /words.zip', { breakAfter: 200_000 })
  expect(await downloads.getFilePath('words.zip', path)).toEqual({ path, isUpdated: false })
  expect(await downloads.downloadFile('words.zip', { savePath: path })).toBeUndefined()
  expect(await text()).toBe(oldWords)

  repair()
  start().downloads.initialize()
  await wait(100)
  expect(await text(), 'nobody would learn of a change in the background').toBe(oldWords)
  expect(await downloads.checkForUpdate('words.zip', path)).toBe(true)
  expect(await text()).toBe(newWords)
  expect(await downloads.checkForUpdate('words.zip', path)).toBe(false)

  backend.behave('/', { answer: () => new Response('all files: '.repeat(9), { headers: { etag: '"1"' } }) })
  expect(await downloads.checkForUpdate('', path), 'some files have no address').toBe(false)
})

test('knows the version of a file from the time when only its date was kept', async () => {
  const { downloads } = start()
  preferences.set(`file_modified_${path}`, 'a date')
  expect(downloads.getFileMetadata(path)?.versionKey).toBe('last-modified:a date')
  await downloads.deleteFile(path)
  expect(downloads.getFileMetadata(path)).toBeUndefined()
})

test('has no answer go on that nobody reads', async () => {
  const cancel = vi.fn()
  const endless = () => new ReadableStream({ pull: (page) => page.enqueue(new Uint8Array(1000)), cancel })
  const answer = () => new Response(endless(), { headers: { 'content-type': 'text/html' } })
  backend.behave('GET /words.zip', { answer, times: 1 })
  await start().downloads.downloadFile('words.zip', { savePath: path })
  await vi.waitFor(() => expect(cancel).toHaveBeenCalled())
})

test('fetches a file again only when it has changed or was deleted as damaged', async () => {
  const { downloads } = start()
  const download = () => downloads.downloadFile('words.zip', { savePath: path })
  await download()
  expect(await download()).toBe(path)
  expect(fetched()).toHaveLength(1)

  publish(newWords)
  await download()
  expect(await text()).toBe(newWords)

  await downloads.deleteFile(path)
  expect(files.files.size + preferences.values.size).toBe(0)
  expect(await download()).toBe(path)
  expect(fetched()).toHaveLength(3)
})

test('goes on with one after the other, but not with one that nobody needs any more', async () => {
  const first = 'documents/first.zip'
  for (const place of [first, path]) preferences.set(`download_task_${place}`, `${backend.url}/words.zip`)
  const { downloads } = start()
  downloads.initialize()
  await downloads.deleteFile(path)
  await vi.waitFor(() => expect([...files.files.keys()]).toEqual([first]))
  await wait(50)
  expect(fetched()).toHaveLength(1)
})

test('a second tab waits for the first one', async () => {
  const tabs = [start(), start()]
  const paths = tabs.map(({ downloads }) => downloads.downloadFile('words.zip', { savePath: path }))
  expect(await Promise.all(paths)).toEqual([path, path])
  expect(fetched()).toHaveLength(1)
})

test.each<[string, number, string, Behaviour]>([
  ['no such file', 0, 'never', { status: 404 }],
  ['an excuse in place of the file', 0, 'never', { answer: () => new Response('sorry') }],
  [
    'the page of a hotel',
    0,
    'later',
    { answer: () => new Response(oldWords, { headers: { 'content-type': 'text/html' } }) },
  ],
  ['a server in trouble', 3, 'later', { status: 503 }],
  ['a server that wants fewer requests', 3, 'later', { status: 429 }],
  ['a lost network', 3, 'later', { breakAfter: 0 }],
])('%s: tries %i times more, and in another network %s', async (_, retries, again, behaviour) => {
  const { downloads, pauses, changeNetwork } = start()
  downloads.initialize()
  const repair = backend.behave('/words.zip', behaviour)
  expect(await downloads.downloadFile('words.zip', { savePath: path })).toBeUndefined()
  expect(pauses).toHaveLength(retries)
  expect(files.files.size).toBe(0)

  repair()
  changeNetwork('none')
  expect(files.files.size).toBe(0)
  changeNetwork('wifi')
  if (again === 'later') await vi.waitFor(async () => expect(await text()).toBe(oldWords))
  else expect(preferences.keys()).toEqual([])
})

test('names a file in the log without the key in its address', () => {
  const { downloads } = start()
  expect(downloads.describeResourceUrl('https://a.test:81/b.mp3?key=1#c')).toBe('https://a.test:81/b.mp3')
  expect(downloads.describeResourceUrl('b.mp3?key=1')).toBe(`${backend.url}/b.mp3`)
  expect(downloads.describeResourceUrl('http://')).toBe('<invalid-resource-url>')
})
