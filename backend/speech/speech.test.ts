/*
 * Tests speech through a running backend: what is asked for by HTTP is fetched again as MP3 and
 * judged by its length or its bytes. One backend, one folder and one token serve all tests, so
 * what one of them has had spoken is kept for the next. A test that expects a stream therefore
 * needs a text and rate that nobody has asked for before. The test that restarts the backend puts
 * the new one into the shared variable, where the later tests and the clean-up find it.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { VoiceTone } from '#/model/voice/VoiceTone'
import { ask, send, signIn } from '../ask'
import { type Backend, startBackend } from '../server'
import { presetVoices } from './voices'

const folder = mkdtempSync(join(tmpdir(), 'tavrino-speech-'))
let backend: Backend
let token: string

beforeAll(async () => {
  backend = await startBackend({ folder })
  token = await signIn(backend)
})
afterAll(async () => {
  await backend.close()
  rmSync(folder, { recursive: true })
})

type Form = Record<string, string>
const create = (form: Form) => ask(backend, 'POST', '/v2/tts/create', { form, token })
const prepare = async (form: Form) => (await ask(backend, 'POST', '/v1/tts/stream/prepare', { form, token })).result
/**
 * The MP3s are made with 48 kilobits a second, so their length in bytes tells the time: 6000 bytes
 * are one second.
 */
const seconds = ({ length }: { length: number }) => (length * 8) / 48_000

async function file(path: unknown) {
  const answer = await fetch(`${backend.url}/assets-host/${path}`)
  expect(answer.headers.get('content-type')).toBe('audio/mpeg')
  return new Uint8Array(await answer.arrayBuffer())
}

/**
 * 63 characters twenty times, 1260 in all: far more than the 200 or so that the worker speaks at
 * once, so there is a time when only a part is done.
 */
const longText = 'The children were playing in the garden when it began to rain. '.repeat(20)

test('speaks British and American, as a woman and a man, in a length that fits', async () => {
  const said = new Set<string>()
  for (const language of ['en-US', 'en-GB'])
    for (const gender of ['female', 'male']) {
      const { result } = await create({ text: 'The weather is nice today.', language, gender })
      const sound = await file(result)
      expect(seconds(sound)).toBeGreaterThan(1.3)
      expect(seconds(sound)).toBeLessThan(3)
      // As text, since a set compares arrays by identity and would count four even if all sounded
      // the same.
      said.add(Buffer.from(sound).toString('hex'))
    }
  expect(said.size).toBe(4)
})

test('spells a word, signs included, instead of reading its markup', async () => {
  const spelled = await file((await create({ text: '<spell split-time="300">Q&amp;A</spell>' })).result)
  // The markup becomes "Q, &, A" before it is cleaned, which is just what the second request
  // sends, so the bytes must agree.
  expect(spelled).toEqual(await file((await create({ text: 'Q, &, A' })).result))
})

test('a long text is heard from its first words on, while others are served', async () => {
  const { streamUrl } = (await prepare({ text: longText, rate: '0.8' })) as { streamUrl: string }
  const answer = await send(backend, 'GET', streamUrl.replace('/api', ''))
  const reader = (answer.body as ReadableStream<Uint8Array>).getReader()
  const first = await reader.read()
  // An MP3 frame begins with eleven set bits: the stream starts with sound at once, not with a
  // tag.
  expect(first.value?.slice(0, 2)).toEqual(new Uint8Array([0xff, 0xf3]))

  expect((await create({ text: 'apple' })).code).toBe(200)
  expect(await prepare({ text: longText, rate: '0.8' })).toMatchObject({ mode: 'stream' }) // it isn't through yet

  for (let isDone = false; !isDone; ) isDone = (await reader.read()).done
  // The stream has to be read to its end before this can come true, and the file may be ready a
  // moment after the last byte, hence the poll.
  await expect.poll(() => prepare({ text: longText, rate: '0.8' })).toMatchObject({ mode: 'cache' })
})

test('keeps what was said', async () => {
  const { result } = await create({ text: 'pear' })
  await backend.close()
  // The same folder is all that the new backend shares with the old one, so a cached answer must
  // come from there.
  backend = await startBackend({ folder })
  expect(await prepare({ text: 'pear' })).toEqual({ mode: 'cache', audioUrl: `/${result}` })
  expect(seconds(await file(result))).toBeGreaterThan(0.3)
})

test('what has been removed, or was prepared by another server, is spoken anew', async () => {
  const { result } = await create({ text: 'plum' })
  rmSync(join(folder, String(result)))
  expect(seconds(await file(result))).toBeGreaterThan(0.3)

  const { streamUrl } = (await prepare({ text: 'A ripe peach.' })) as { streamUrl: string }
  // Only the id is changed; the name stays, by which the wish can still be found. With an unknown
  // name there is nothing to speak, as the 404 below shows.
  const answer = await send(backend, 'GET', streamUrl.replace('/api', '').replace(/id=[^&]+/, 'id=elsewhere'))
  expect(seconds(new Uint8Array(await answer.arrayBuffer()))).toBeGreaterThan(0.3)
  expect((await send(backend, 'GET', '/v1/tts/stream?id=elsewhere&name=nothing')).status).toBe(404)
})

test('each voice that reads articles has a sample of its own', async () => {
  const sample = (name: string) => send(backend, 'GET', `/../voices/${name}.m4a`)
  const voices = [...VoiceTone.femaleVoices, ...VoiceTone.maleVoices]
  const sounds = await Promise.all(voices.map(async ({ name }) => (await sample(name)).arrayBuffer()))
  for (const sound of sounds) expect(seconds({ length: sound.byteLength })).toBeGreaterThan(1.5)
  expect(sounds).toHaveLength(31)
  expect((await sample('Nobody')).status).toBe(404)

  // As they are made: names alone would make them differ.
  const made = Object.values(presetVoices).map(({ name, size, pitch = 1, tempo = 1 }) => ({ name, size, pitch, tempo }))
  // Alike means the same speaker and every trait within 5%. Gabriel and Robert are close in size
  // (0.8 and 0.82) and tempo (0.87 and 0.9), but their pitches of 110 and 94 keep them apart.
  const isAlike = (one: (typeof made)[number], other: (typeof made)[number]) =>
    one.name === other.name &&
    (['size', 'pitch', 'tempo'] as const).every((trait) => Math.abs(one[trait] - other[trait]) < one[trait] * 0.05)
  // Each voice is like itself, so exactly one must be left. The 5% are those of `one`, which is
  // why every voice takes that place once.
  for (const one of made) expect(made.filter((other) => isAlike(one, other))).toEqual([one])
})

test('has the recordings that online words name', async () => {
  expect(seconds(await file('soundtrack/zorbing-1.mp3'))).toBeGreaterThan(1)
  expect((await fetch(`${backend.url}/assets-host/soundtrack/none.mp3`)).status).toBe(404)
})

test.each([
  ['nobody asks', { text: 'apple' }, 'x', 401],
  ['nothing is said', { text: ' ?! ' }, undefined, 400],
  ['no voice knows the language', { text: '你好', language: 'zh-CN' }, undefined, 400],
  ['it would take half an hour', { text: 'word '.repeat(5000) }, undefined, 400],
])('refuses when %s', async (_, form: Form, stranger, code) => {
  // A case without a token of its own uses the valid one, so that its 400 is about the text and
  // not about the sign-in.
  for (const path of ['/v2/tts/create', '/v1/tts/stream/prepare'])
    expect(await ask(backend, 'POST', path, { form, token: stranger ?? token })).toMatchObject({ code, result: null })
})
