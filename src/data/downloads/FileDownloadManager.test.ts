/*
 * Exercises downloads against a local HTTP backend that serves a temporary folder, while the
 * phone's files, preferences and pauses are fakes. Before each test the phone is emptied and the
 * old words are published; a test then tells the backend how to misbehave, starts one or more apps
 * through `start` and checks the files, the preferences and the requests received. Apps started
 * within one test share `files` and `preferences`, which is how a restart or a second tab is
 * played. The backend, its record of requests and the queue of `exclusively` live on across tests,
 * so the tests must run one after the other.
 */
import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type Backend, startBackend } from '#/../backend/server'
import type { Behaviour } from '#/../backend/TestControl'
import { FakeClock } from '#/base/Clock'
import { refusal, success } from '#/base/Outcome'
import { ApiRequests } from '#/data/http/ApiRequests'
import { FailureNotices } from '#/data/http/FailureNotices'
import { HttpManager } from '#/data/http/HttpManager'
import { FakeHosts } from '#/data/network/Hosts'
import type { NetworkKind } from '#/platform/Device'
import { FileError } from '#/platform/FileError'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { type DownloadFailure, FileDownloadManager } from './FileDownloadManager'
import type { Road } from './PartialDownloads'

const folder = mkdtempSync(join(tmpdir(), 'tavrino-downloads-'))
const path = 'documents/words.zip'
const half = 1_000_000
/**
 * `repeat` drops the fraction, so 9 letters times 222,222 make 1,999,998 bytes, and a break after
 * `half` comes about midway. Both texts are equally long, so the size can't tell the versions
 * apart.
 */
const oldWords = 'old words'.repeat(half / 4.5)
const newWords = 'new words'.repeat(half / 4.5)
let backend: Backend
let files: FakeFiles
let preferences: FakePreferences
/**
 * Grows through the whole run and serves as the modification time in seconds, so each published
 * version is one second newer than the last.
 */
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
  // The backend keeps its record across tests, so `fetched` skips as many requests as had come by
  // now.
  before = backend.received('GET /words.zip').length
})

/** The tabs wait for each other, but not for one that has ended. */
let lastWork: Promise<unknown> = Promise.resolve()
/**
 * One queue serves all names, so even downloads to different paths take turns here.
 */
function exclusively<Answer>(_: string, _signal: AbortSignal, work: () => Promise<Answer>): Promise<Answer> {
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
function start({ isEnding = false, forbidsCondition = false, network = 'wifi' as NetworkKind } = {}) {
  const pauses: number[] = []
  const listeners: ((network: NetworkKind) => void)[] = []
  const session = { token: 'the token', bearer: async () => null, signIn: async () => {}, logout: async () => {} }
  const http: Road = new HttpManager(
    new ApiRequests({ baseUrl: `${backend.url}/api`, bffBaseUrl: `${backend.url}/bff` }, { data: {} }, session),
    new FailureNotices(session, { state: { sprintf: (key) => key } }, () => {}),
    { network: 'wifi' },
    new FakeClock(),
    new FakeHosts(),
  )
  const guarded: Road = {
    // The refusal comes before the request leaves, so the backend doesn't record it.
    open: async (url, options) =>
      options?.headers?.['If-Range'] ? refusal({ code: -2, failureKind: 'connectionError' }) : http.open(url, options),
  }
  const app = {
    http: forbidsCondition ? guarded : http,
    files,
    preferences,
    clock: {
      wait: async (pauseMs: number) => {
        // Pauses are recorded and return at once, so retries cost no test time.
        pauses.push(pauseMs)
        // Never settles, so the download hangs here and leaves its partial file and its task
        // behind, as when the app is closed.
        if (isEnding) await new Promise(() => {})
      },
    },
    device: { network },
    network: {
      onNetwork: (listener: (network: NetworkKind) => void) => {
        listeners.push(listener)
        return () => {}
      },
    },
    config: { serverConfig: { audioUrl: backend.url } },
  }
  // The work of an ending app never finishes; in the shared queue it would block all later
  // downloads for good.
  const downloads = new FileDownloadManager(app, isEnding ? (_, _signal, work) => work() : exclusively)
  const changeNetwork = (network: NetworkKind) => {
    for (const listener of listeners) listener(network)
  }
  return { downloads, pauses, changeNetwork }
}

/** An answer that never comes to its end. */
const endlessly = () => {
  // Hands out another 1000 bytes whenever the reader wants more. The promised length of
  // 1,000,000,000 lets progress be reported long before any end.
  const body = new ReadableStream({ pull: (page) => page.enqueue(new Uint8Array(1000)) })
  return new Response(body, { headers: { 'content-length': '1000000000', 'content-type': 'application/zip' } })
}

const text = async () => (await files.read(path)).text()
/**
 * Counts GET only: the HEAD requests that ask for the version don't appear here.
 */
const fetched = () => backend.received('GET /words.zip').slice(before)

test.each([
  ['', false],
  [' at a host that forbids the condition', true],
])('goes on where it stood when the app had ended%s', async (_, forbidsCondition) => {
  backend.behave('GET /words.zip', { breakAfter: half, times: 1 })
  const ended = start({ isEnding: true })
  void ended.downloads.downloadFile('words.zip', { savePath: path })
  // The pause follows the broken first attempt, so from here on the first half is stored.
  await vi.waitFor(() => expect(ended.pauses).toHaveLength(1))
  expect([...files.files.keys()]).toEqual([`${path}.part`])

  // `initialize` resumes this file by itself. The delay keeps that request open until the call
  // below joins it; both addresses become the same full one, with or without the leading slash, so
  // they share one download and one request.
  backend.behave('GET /words.zip', { delayMs: 50, times: 1 })
  const { downloads } = start({ forbidsCondition })
  const progress: number[] = []
  downloads.initialize()
  const onProgress = (fraction: number) => progress.push(fraction)
  expect(await downloads.downloadFile('/words.zip', { savePath: path, onProgress })).toEqual(success(path))

  expect(await text()).toBe(oldWords)
  // The first fraction already counts the kept half, about 0.5; a fresh start would begin near 0.
  expect(progress[0]).toBeGreaterThan(0.4)
  expect(progress.at(-1)).toBe(1)
  expect(fetched().map(({ headers }) => [headers.range, headers['if-range']])).toEqual([
    [undefined, undefined],
    [expect.stringMatching(/^bytes=\d{6,}-$/), forbidsCondition ? undefined : expect.any(String)],
  ])
  expect([...files.files.keys()]).toEqual([path])
  // The entry for the unfinished task must be gone, else the next start would take the file up
  // again.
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
  // With a stale `If-Range` the server sends the whole new file in its first answer. Without the
  // condition, two pauses pass before the new file is complete.
  expect(pauses).toHaveLength(forbidsCondition ? 2 : 0)
})

test('a good file stays until a whole newer one is there', async () => {
  const { downloads } = start()
  expect(await downloads.getFilePath('words.zip', path)).toEqual({ path, isUpdated: true })
  expect(await downloads.getFilePath('words.zip', path)).toEqual({ path, isUpdated: false })

  publish(newWords)
  // Without `times` the break lasts until `repair` is called, so it also hits each retry.
  const repair = backend.behave('GET /words.zip', { breakAfter: 200_000 })
  expect(await downloads.getFilePath('words.zip', path)).toEqual({ path, isUpdated: false })
  expect(await downloads.downloadFile('words.zip', { savePath: path })).toEqual(refusal('unreached'))
  expect(await text()).toBe(oldWords)

  repair()
  // The failed update is still noted as unfinished, but a valid file lies at its path, so resuming
  // passes it over.
  start().downloads.initialize()
  await wait(100)
  expect(await text(), 'nobody would learn of a change in the background').toBe(oldWords)
  expect(await downloads.checkForUpdate('words.zip', path)).toBe(true)
  expect(await text()).toBe(newWords)
  expect(await downloads.checkForUpdate('words.zip', path)).toBe(false)

  // An empty address would become the root of the host. Its 99 letters and own tag would look like
  // a newer version and replace the good file, if `checkForUpdate` didn't return early.
  backend.behave('/', { answer: () => new Response('all files: '.repeat(9), { headers: { etag: '"1"' } }) })
  expect(await downloads.checkForUpdate('', path), 'some files have no address').toBe(false)
})

test('knows the version of a file from the time when only its date was kept', async () => {
  const { downloads } = start()
  preferences.set(`file_modified_${path}`, 'a date')
  expect(downloads.getFileMetadata(path)?.versionKey).toBe('last-modified:a date')
  await downloads.remove(path)
  expect(downloads.getFileMetadata(path)).toBeUndefined()
})

test('has no answer go on that nobody reads', async () => {
  const cancel = vi.fn()
  // The stream runs on the backend's side, so its `cancel` shows that the client has let go of the
  // connection. The web page type makes the manager reject the answer without reading it to the
  // end.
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
  expect(await download()).toEqual(success(path))
  expect(fetched()).toHaveLength(1)

  publish(newWords)
  await download()
  expect(await text()).toBe(newWords)

  await downloads.remove(path)
  // The sum is 0 only when both are empty: a version left behind without its file would be stale.
  expect(files.files.size + preferences.values.size).toBe(0)
  expect(await download()).toEqual(success(path))
  expect(fetched()).toHaveLength(3)
})

test('goes on with one after the other, but not with one that nobody needs any more', async () => {
  const first = 'documents/first.zip'
  for (const place of [first, path]) preferences.set(`download_task_${place}`, `${backend.url}/words.zip`)
  const { downloads } = start()
  downloads.initialize()
  // Resuming works through a list made at its start, in which this path still stands. It asks for
  // the address again before each file, finds none here and moves on.
  await downloads.remove(path)
  await vi.waitFor(() => expect([...files.files.keys()]).toEqual([first]))
  // Leaves time for a second request, which would otherwise come after the check.
  await wait(50)
  expect(fetched()).toHaveLength(1)
})

test('a second tab waits for the first one', async () => {
  // Each manager has its own map of running downloads, so the two meet only in `exclusively`. The
  // second looks again once it has its turn, finds the file up to date and fetches nothing.
  const tabs = [start(), start()]
  const paths = tabs.map(({ downloads }) => downloads.downloadFile('words.zip', { savePath: path }))
  expect(await Promise.all(paths)).toEqual([success(path), success(path)])
  expect(fetched()).toHaveLength(1)
})

// Each row gives the name, the number of retries, the failure and the backend's behaviour. The
// hotel's page carries the right text, so only its content type gives it away.
test.each<[string, number, DownloadFailure, Behaviour]>([
  ['no such file', 0, 'refused', { status: 404 }],
  ['an excuse in place of the file', 0, 'refused', { answer: () => new Response('sorry') }],
  [
    'the page of a hotel',
    0,
    'unreached',
    { answer: () => new Response(oldWords, { headers: { 'content-type': 'text/html' } }) },
  ],
  ['a server in trouble', 3, 'unreached', { status: 503 }],
  ['a server that wants fewer requests', 3, 'unreached', { status: 429 }],
  ['a lost network', 3, 'unreached', { breakAfter: 0 }],
])('%s: tries %i times more and is %s, which another network may change', async (_, retries, failure, behaviour) => {
  const { downloads, pauses, changeNetwork } = start()
  downloads.initialize()
  const repair = backend.behave('/words.zip', behaviour)
  expect(await downloads.downloadFile('words.zip', { savePath: path })).toEqual(refusal(failure))
  expect(pauses).toHaveLength(retries)
  expect(files.files.size).toBe(0)

  repair()
  // Each change aborts the resuming under way, and only Wi-Fi starts it anew.
  changeNetwork('none')
  changeNetwork('mobile')
  expect(files.files.size, 'nobody asks for it just now, so it may cost nothing').toBe(0)
  changeNetwork('wifi')
  // An unreached file keeps its task and arrives by itself on Wi-Fi; a refused one is forgotten,
  // so no preference remains.
  if (failure === 'unreached') await vi.waitFor(async () => expect(await text()).toBe(oldWords))
  else expect(preferences.keys()).toEqual([])
})

test('a full phone is the reason, and nothing stays on it', async () => {
  const { downloads } = start()
  // Writes a beginning before it throws, so that there is something to clean up. `files` is new in
  // each test, so the spy needs no restoring.
  vi.spyOn(files, 'append').mockImplementation(async (part) => {
    await files.write(part, 'the beginning')
    throw new FileError('full', part)
  })
  expect(await downloads.downloadFile('words.zip', { savePath: path })).toEqual(refusal('full'))
  expect([files.files.size, preferences.keys()]).toEqual([0, []])
})

test('ends when nobody waits for the file any more, and keeps what has come', async () => {
  const { downloads } = start()
  backend.behave('GET /words.zip', { answer: endlessly, times: 1 })
  const learners = [new AbortController(), new AbortController()]
  const isComing = vi.fn()
  const answers = learners.map(({ signal }) =>
    downloads.downloadFile('words.zip', { savePath: path, signal, onProgress: isComing }),
  )
  await vi.waitFor(() => expect(isComing).toHaveBeenCalled())
  learners[0]?.abort()
  expect(await answers[0]).toEqual(refusal('stopped'))
  // A settled answer would win the race because it stands first, so 'goes on' proves that the
  // second learner is still waiting.
  expect(await Promise.race([answers[1], 'goes on'])).toBe('goes on')
  learners[1]?.abort()
  expect(await answers[1]).toEqual(refusal('stopped'))
  expect([...files.files.keys()]).toEqual([`${path}.part`])
  // The endless answer was meant for one request, so this one reaches the real file.
  expect(await downloads.downloadFile('words.zip', { savePath: path })).toEqual(success(path))
})

test('removes a folder with what is on its way there', async () => {
  const { downloads } = start()
  await downloads.downloadFile('words.zip', { savePath: 'documents/words/old.zip' })
  // Shares the beginning 'documents/words' but not the slash after it, so removing the folder must
  // spare it.
  await downloads.downloadFile('words.zip', { savePath: 'documents/wordsOfOthers.zip' })
  backend.behave('GET /words.zip', { answer: endlessly, times: 1 })
  const isComing = vi.fn()
  const answer = downloads.downloadFile('words.zip', { savePath: 'documents/words/new.zip', onProgress: isComing })
  await vi.waitFor(() => expect(isComing).toHaveBeenCalled())
  await downloads.remove('documents/words')
  expect(await answer).toEqual(refusal('stopped'))
  expect([...files.files.keys()]).toEqual(['documents/wordsOfOthers.zip'])
  expect(preferences.keys()).toEqual(['file_metadata_documents/wordsOfOthers.zip'])
})

test('names a file in the log without the key in its address', () => {
  const { downloads } = start()
  // The port is part of the origin and stays, while query and fragment go. The last case counts as
  // a full address, but `URL` can't parse it, which leads to the placeholder.
  expect(downloads.describeResourceUrl('https://a.test:81/b.mp3?key=1#c')).toBe('https://a.test:81/b.mp3')
  expect(downloads.describeResourceUrl('b.mp3?key=1')).toBe(`${backend.url}/b.mp3`)
  expect(downloads.describeResourceUrl('http://')).toBe('<invalid-resource-url>')
})
