/*
 * Sends files through the upload service to a real backend, over a road that the tests can block.
 * Calls for leave and address go through a fake HTTP client that passes them to the backend, and
 * the contents go through a sender that counts, loses or holds them. The service lives by a fake
 * clock while the backend takes real time, so a test that has to get past waiting times moves the
 * clock itself. All tests share one backend and one account.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ask, signIn } from '#/../backend/ask'
import { type Backend, startBackend } from '#/../backend/server'
import { FakeClock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { sendWithProgress } from '#/data/http/sendWithProgress'
import { FakeHosts } from '#/data/network/Hosts'
import { FileUploads } from '#/data/uploads/FileUploads'
import { FakeFiles } from '#/platform/Files'
import { R2UploadService } from './R2UploadService'

let backend: Backend
let token: string
beforeAll(async () => {
  backend = await startBackend()
  token = await signIn(backend)
})
afterAll(() => backend.close())

/**
 * Random bytes keep the files of different tests apart in the shared backend, where a file that is
 * known already is not sent again.
 */
const film = (size: number) => new File([crypto.getRandomValues(new Uint8Array(size))], 'clock.MP4')

const inParts = ['initializing', 'uploading', 'completing', 'completed']

function setUp() {
  /** Parts that get through before nothing does any more. `atOnce` is how many were on their way together. */
  const road = { openFor: Number.POSITIVE_INFINITY, isDead: false, isLost: false, now: 0, atOnce: 0 }
  const sent: string[] = []
  const clock = new FakeClock()
  const http = new FakeHttp(async (path, { form }) => {
    const answer = await ask(backend, 'POST', path, { form: form as Record<string, string>, token })
    return { ...answer, message: answer.message ?? undefined }
  })
  const send: typeof sendWithProgress = async (url, { headers, body, signal, onProgress }) => {
    const name = url.pathname.split('/').at(-1) ?? ''
    // Only parts use up the road. With openFor at 2, two parts pass, the third is lost and leaves
    // it at -1. The flag tells of the latest request alone, so one that gets through clears it
    // again.
    road.isLost = road.isDead || (name === 'part' && road.openFor-- <= 0)
    // A dead road gives no answer and no error; the request ends only when the service gives it
    // up.
    if (road.isDead) return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
    if (road.isLost) throw new TypeError('Failed to upload')
    road.atOnce = Math.max(road.atOnce, ++road.now)
    onProgress((body as Blob).size, (body as Blob).size)
    const answer = await fetch(url, { method: 'POST', headers, body, signal })
    road.now--
    // Noted after the answer, so the list holds what arrived and not what was tried.
    sent.push(name)
    return answer
  }
  // Small limits let files of a few hundred bytes go in several parts.
  const serverConfig = { chunkUploadThreshold: 100, chunkSize: 60, maxConcurrentChunks: 2 }
  const hosts = new FakeHosts(clock, () => (road.isDead ? new Promise(() => {}) : Promise.resolve()))
  // Uploading by way of the app's own server fails here, so a file can arrive only through the
  // gateway.
  const uploads = new FileUploads(Object.assign(http, { uploadFile: () => Promise.reject() }) as never, {
    read: () => Promise.reject(),
  })
  const config = { uploadBaseUrl: `${backend.url}/upload`, serverConfig }
  const service = new R2UploadService(uploads, new FakeFiles(), config, clock, hosts, send)
  return { service, clock, road, sent }
}

const read = async (address: string) => new Uint8Array(await (await fetch(address)).arrayBuffer())

/** The backend takes real time. That of the app goes on only while nothing comes from there. */
async function waitInTunnel<Answer>({ road, clock }: ReturnType<typeof setUp>, work: Promise<Answer>): Promise<Answer> {
  let isDone = false
  const end = () => {
    isDone = true
  }
  // Counts a failure as an end too; the caller gets it from the promise that is returned.
  work.then(end, end)
  while (!isDone) {
    // Gives the real network a turn before the fake clock is looked at. Moving the clock while an
    // answer is on its way could run a request into its time limit.
    await new Promise(setImmediate)
    if (road.isLost) await clock.advance(100)
  }
  return work
}

// From 100 bytes on a file goes in parts of 60, so 200 bytes make 60, 60, 60 and 20. A part size
// given by the caller brings even 90 bytes onto that way, as a single part. An empty file is sent
// like other small ones.
test.each([
  [0, {}, ['upload'], ['uploading', 'completed']],
  [90, {}, ['upload'], ['uploading', 'completed']],
  [200, {}, ['init', 'part', 'part', 'part', 'part', 'complete'], inParts],
  [90, { chunkSize: 90 }, ['init', 'part', 'complete'], inParts],
])('a file of %i bytes with %j goes by %j, and only once', async (size, options, roads, states) => {
  const { service, sent, road } = setUp()
  const file = film(size)
  const progress: number[] = []
  const seen: string[] = []
  const address = await service.uploadFile(file, {
    type: 'article',
    onProgress: (task) => progress.push(task.uploadedBytes),
    onStatusChange: (task) => seen.push(task.status),
    ...options,
  })
  expect(await read(address.ok ? address.value : '')).toEqual(new Uint8Array(await file.arrayBuffer()))
  expect(progress.at(-1)).toBe(size)
  // The same file again gives the same address, and the list checked next shows that nothing more
  // was sent for it.
  expect(await service.uploadFile(file, { type: 'article' })).toEqual(address)
  expect(sent).toEqual(roads)
  expect(seen).toEqual(states)
  // Unless the caller asks for concurrent parts, they go one by one, although the server would
  // allow two.
  expect(road.atOnce).toBe(1)
})

test('after a tunnel, only the parts go that had not arrived, as many at once as the server likes', async () => {
  const phone = setUp()
  const { service, road, sent } = phone
  const file = film(300)
  // Of the five parts of 300 bytes two arrive. The second upload begins with "init" again, but
  // sends only the other three.
  road.openFor = 2
  const lost = await waitInTunnel(phone, service.uploadFile(file, { type: 'article' }))
  expect(lost).toMatchObject({ ok: false, error: { kind: 'unreached' } })
  road.openFor = Number.POSITIVE_INFINITY
  sent.length = 0
  const address = await service.uploadFile(file, { type: 'article', chunkMode: 'concurrent' })
  expect(sent).toEqual(['init', 'part', 'part', 'part', 'complete'])
  expect(road.atOnce).toBe(2)
  expect(await read(address.ok ? address.value : '')).toEqual(new Uint8Array(await file.arrayBuffer()))
})

test('a network that brings nothing ends it soon', async () => {
  const phone = setUp()
  const { service, clock, road } = phone
  road.isDead = true
  const lost = await waitInTunnel(phone, service.uploadFile(film(50), { type: 'article' }))
  expect(lost).toMatchObject({ ok: false, error: { kind: 'unreached' } })
  // Measured on the fake clock: the service has to give up by its own limits in less than 20
  // seconds.
  expect(clock.ticks()).toBeLessThan(20_000)
})

test('who cancels waits for nothing, and leaves nothing behind', async () => {
  const { service, clock, road, sent } = setUp()
  const file = film(200)
  const life = new AbortController()
  road.openFor = 2
  const states: string[] = []
  const work = service.uploadFile(file, {
    type: 'article',
    signal: life.signal,
    onStatusChange: ({ status }) => states.push(status),
  })
  // The clock stands still in this test, so the wait for the next attempt can't end by itself;
  // cancelling has to end it.
  await expect.poll(() => road.openFor).toBe(-1) // it waits for its second attempt
  life.abort()
  expect(await work).toMatchObject({ ok: false, error: { kind: 'cancelled' } })
  expect(clock.ticks()).toBe(0)
  expect(states.at(-1)).toBe('failed')
  // The gateway hears of it without the caller waiting for that, so the request may arrive after
  // the answer.
  await expect.poll(() => sent).toContain('abort')
  road.openFor = Number.POSITIVE_INFINITY
  sent.length = 0
  await service.uploadFile(file, { type: 'article' })
  // Two parts had arrived before, yet all four go again. After a lost connection they would have
  // been kept.
  expect(sent.filter((name) => name === 'part')).toHaveLength(4)
})

test('the gateway takes nothing without a leave, and no other file than the announced one', async () => {
  // The hash only has the right length; no content belongs to it. The credential is bound to the
  // key made of this hash and the ending.
  const { result } = await ask(backend, 'POST', '/v1/app/upload/credential', {
    form: { hash: 'a'.repeat(64), fileExt: 'mp4' },
    token,
  })
  const { credential } = result as { credential: { key: string; token: string; expires: number } }
  const send = (key: string) =>
    fetch(`${backend.url}/upload/upload`, {
      method: 'POST',
      headers: { 'x-upload-key': key, 'x-upload-token': credential.token, 'x-upload-expires': `${credential.expires}` },
      body: 'another film',
    })
  // Key and token match here, but the body has another hash than the key names, which is a
  // conflict. With the other key the token itself doesn't fit, and the request is forbidden.
  expect((await send(credential.key)).status).toBe(409)
  expect((await send(`${'b'.repeat(64)}.mp4`)).status).toBe(403)
  // The hash becomes part of a file name, so one that contains a path gets no credential.
  const odd = await ask(backend, 'POST', '/v1/app/upload/credential', {
    form: { hash: '../accounts', fileExt: 'json' },
    token,
  })
  expect(odd.result).toMatchObject({ exists: false })
  expect((odd.result as { credential?: object }).credential ?? null).toBeNull()
})

test('what was sent to measure the way stays for an hour at most', async () => {
  const { service } = setUp()
  const address = await service.uploadFile(film(50), { type: 'test' })
  expect(address.ok && (await fetch(address.value)).status).toBe(200)
  const name = address.ok && `uploads/${address.value.split('/').at(-1)}`
  // A file without an end would give null instead of true, so the test also fails when no end is
  // set at all.
  const [file] = await backend.db.sql`
    select expires_at <= now() + interval '1 hour' as is_short from files where name = ${name}`
  expect(file).toEqual({ isShort: true })
})
