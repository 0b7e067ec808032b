/*
 * Runs R2UploadService against a real local backend, which gives out the credentials and also
 * plays the storage gateway. Each test gets a service of its own from setUp, with a fake clock, a
 * list of the requests that left and a tunnel that can cut off parts. The backend is shared by all
 * tests and keeps what was stored, so files are filled with random bytes to be new to it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ask, signIn } from '#/../backend/ask'
import { type Backend, startBackend } from '#/../backend/server'
import { FakeClock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { sendWithProgress } from '#/data/http/sendWithProgress'
import { FileUploads } from '#/data/uploads/FileUploads'
import { R2UploadService } from './R2UploadService'

let backend: Backend
let token: string
beforeAll(async () => {
  backend = await startBackend()
  token = await signIn(backend)
})
afterAll(() => backend.close())

/**
 * Random bytes give each film a hash of its own. Without that, the backend could already hold the
 * file and nothing would be sent.
 */
const film = (size: number) => new File([crypto.getRandomValues(new Uint8Array(size))], 'clock.MP4')

function setUp() {
  // How many more parts get through. Infinity stays Infinity when counted down, so by default no
  // part is lost.
  const tunnel = { afterParts: Infinity }
  const sent: string[] = []
  // Requests for a credential go on to the real backend with the token of the signed-in learner.
  const http = new FakeHttp(async (path, { form }) => {
    const answer = await ask(backend, 'POST', path, { form: form as Record<string, string>, token })
    return { ...answer, message: answer.message ?? undefined }
  })
  const send: typeof sendWithProgress = async (url, { headers, body, signal, onProgress }) => {
    const name = url.pathname.split('/').at(-1) ?? ''
    // Only parts count down, and a lost one throws before it is noted in sent. The count goes on
    // below zero, which shows how many attempts have failed.
    if (name === 'part' && tunnel.afterParts-- <= 0) throw new TypeError('Failed to upload')
    onProgress((body as Blob).size, (body as Blob).size)
    sent.push(name)
    return fetch(url, { method: 'POST', headers, body, signal })
  }
  // Small limits keep the films small: 90 bytes are below the threshold of 100 and go whole, while
  // 200 bytes are cut into parts of 60, 60, 60 and 20.
  const serverConfig = { chunkUploadThreshold: 100, chunkSize: 60 }
  const clock = new FakeClock()
  // The service needs only getUploadCredential, which goes through ask. The other ways of sending
  // or reading a file reject, so using one would fail the test.
  const uploads = new FileUploads(Object.assign(http, { uploadFile: () => Promise.reject() }) as never, {
    read: () => Promise.reject(),
  })
  const service = new R2UploadService(uploads, { uploadBaseUrl: `${backend.url}/upload`, serverConfig }, clock, send)
  return { service, clock, tunnel, sent }
}

const read = async (address: string) => new Uint8Array(await (await fetch(address)).arrayBuffer())

test.each([
  [90, ['upload']],
  [200, ['init', 'part', 'part', 'part', 'part', 'complete']],
])('a file of %i bytes goes by %j, and only once', async (size, roads) => {
  const { service, sent } = setUp()
  const file = film(size)
  const progress: number[] = []
  const address = await service.uploadFile(file, { type: 'article', onProgress: (bytes) => progress.push(bytes) })
  expect(await read(address.ok ? address.value : '')).toEqual(new Uint8Array(await file.arrayBuffer()))
  // Progress is summed over the parts, so the last report is the size of the whole file and not of
  // the last part.
  expect(progress.at(-1)).toBe(size)
  // The second time the credential's answer says that the file exists, so its address comes back
  // and sent doesn't grow.
  expect(await service.uploadFile(file, { type: 'article' })).toEqual(address)
  expect(sent).toEqual(roads)
})

test('after a tunnel, only the parts go that had not arrived', async () => {
  const { service, clock, tunnel, sent } = setUp()
  const file = film(200)
  tunnel.afterParts = 2
  const lost = service.uploadFile(file, { type: 'article' })
  // Two parts pass and take the count to 0. The third part then fails three times, at -1, -2 and
  // -3, after which the service gives up.
  while (tunnel.afterParts > -3) {
    await new Promise(setImmediate) // the backend answers in real time
    // The pauses between attempts are 2000 and 4000 ms on the fake clock, so one step of 4000 ends
    // either. The clock stands still until a part has failed, so that no timeout runs out early.
    if (tunnel.afterParts < 0) await clock.advance(4000)
  }
  expect(await lost).toEqual({ ok: false, error: 'unreached' })
  tunnel.afterParts = Infinity
  sent.length = 0
  const address = await service.uploadFile(file, { type: 'article', concurrentChunks: 3 })
  // The answer to init lists parts 1 and 2 as arrived, so only 3 and 4 go. The third of the
  // concurrent senders finds nothing left to do.
  expect(sent).toEqual(['init', 'part', 'part', 'complete'])
  expect(await read(address.ok ? address.value : '')).toEqual(new Uint8Array(await file.arrayBuffer()))
})

test('the gateway takes nothing without a leave, and no other file than the announced one', async () => {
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
  // The key fits the token, but the body's hash isn't the announced one.
  expect((await send(credential.key)).status).toBe(409)
  // Here the token and its expiry belong to another key.
  expect((await send(`${'b'.repeat(64)}.mp4`)).status).toBe(403)
  const odd = await ask(backend, 'POST', '/v1/app/upload/credential', {
    form: { hash: '../accounts', fileExt: 'json' },
    token,
  })
  expect(odd.result).toMatchObject({ exists: false })
  // The field may be missing or null; both mean that no leave was given.
  expect((odd.result as { credential?: object }).credential ?? null).toBeNull()
})
