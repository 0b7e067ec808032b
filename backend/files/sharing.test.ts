/*
 * Runs two servers over the same files and lets one serve what the other took in. An article's
 * sound and sentences come first, then a film uploaded in parts, and at last the account is
 * deleted, which has to take all of it away. The steps build on each other: the addresses gathered
 * on the way are asked for again at the end.
 */
import { createHash, randomBytes } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { parse } from 'valibot'
import { expect, onTestFinished, test } from 'vitest'
import { articleSchema } from '#/model/articles/Article'
import { ask, signIn } from '../ask'
import { type Backend, startBackend } from '../server'
import type { Leave } from '../Uploads'

test.each([
  ['on a common disk', undefined],
  ['in the project', 'project'],
])('what one server keeps %s, another one has as well, until its account is deleted', async (_, filesAt) => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-sharing-'))
  const one = await startBackend({ folder, filesAt })
  const other = await startBackend({ folder, filesAt })
  // Both servers must be closed before the folder they work in is removed.
  onTestFinished(async () => {
    await Promise.all([one.close(), other.close()])
    rmSync(folder, { recursive: true })
  })
  const token = await signIn(one)
  // Puts this server's own address in place of the one in the link, so a link given out by one
  // server can be tried on the other.
  const load = (backend: Backend, address: string | null, headers = {}) =>
    fetch((address ?? '').replace(/^https?:\/\/[^/]+/, backend.url), { headers })

  const json = { text: 'The old clock stopped.' }
  const { id } = parse(articleSchema, (await ask(one, 'POST', '/v3/learn/article/create', { token, json })).result)
  const find = async () =>
    parse(articleSchema, (await ask(other, 'GET', `/v4/learn/article/info?id=${id}`, { token })).result)
  // Creating the article answers before its sound is ready, so the other server is asked until it
  // reports the end.
  await expect.poll(async () => (await find()).status).toBe('DONE')
  const { audioUrl, sentencesUrl } = await find()
  expect(await (await load(other, sentencesUrl)).json()).toMatchObject([{ sentence: 'The old clock stopped.' }])
  const whole = Buffer.from(await (await load(one, audioUrl)).arrayBuffer())
  const part = await load(other, audioUrl, { range: 'bytes=100-199' })
  expect([part.status, part.headers.get('content-type')]).toEqual([206, 'audio/mpeg'])
  // A range includes its last byte while `subarray` leaves out its end: bytes 100-199 are
  // `subarray(100, 200)`, 100 bytes.
  expect(whole.subarray(100, 200).equals(Buffer.from(await part.arrayBuffer()))).toBe(true)

  const film = randomBytes(2000)
  const form = { type: 'video', fileExt: 'mp4', hash: createHash('sha256').update(film).digest('hex') }
  const { result } = await ask(one, 'POST', '/v1/app/upload/credential', { form, token })
  const { credential } = result as { credential: Leave }
  const headers = {
    'x-upload-key': credential.key,
    'x-upload-token': credential.token,
    'x-upload-expires': String(credential.expires),
  }
  const send = (backend: Backend, path: string, body?: Uint8Array<ArrayBuffer>) =>
    fetch(`${backend.url}/upload/${path}`, { method: 'POST', headers, body })
  // Each server gets one half of the 2000 bytes, and the one that joins them has itself received
  // only the second.
  await send(one, 'part?uploadId=1000&partNumber=1', film.subarray(0, 1000))
  await send(other, 'part?uploadId=1000&partNumber=2', film.subarray(1000))
  const { publicUrl } = await (await send(other, 'complete?uploadId=1000&partCount=2')).json()
  expect(film.equals(Buffer.from(await (await load(one, publicUrl)).arrayBuffer()))).toBe(true)

  // Without rows here, the empty tables at the end would prove nothing.
  expect(await one.db.sql`select from files`).not.toHaveLength(0)
  expect(await ask(other, 'GET', '/v1/user/delete', { token })).toMatchObject({ code: 200 })
  for (const address of [audioUrl, sentencesUrl, publicUrl]) expect((await load(one, address)).status).toBe(404)
  // Nothing waits here, so the rows must be gone by the time the deletion and the three requests
  // have been answered.
  for (const table of ['files', 'stray_files'])
    expect(await one.db.sql`select from ${one.db.sql(table)}`).toHaveLength(0)
})
