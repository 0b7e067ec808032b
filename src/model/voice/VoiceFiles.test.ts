import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { refusal, success } from '#/base/Outcome'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { HttpManager } from '#/data/http/HttpManager'
import { FakeFiles } from '#/platform/Files'
import { TtsClient } from './TtsClient'
import { VoiceFiles } from './VoiceFiles'
import { type VoiceSource, WordVoiceSource } from './VoiceSource'

/** A server that names its revision in every sound. */
function start(prepared: unknown = null, sound: () => Response = () => mp3('streamed')) {
  const server = { ttsVersion: '1', audioUrl: 'https://assets.example.com/', isThere: true }
  const files = new FakeFiles()
  const http = new FakeHttp((path, options) => {
    if (!server.isThere) return { code: -1 }
    if (String(options.form?.language).startsWith('zh')) return { code: 400, message: 'No voice speaks it.' }
    return { code: 200, result: path === '/v2/tts/create' ? 'speech/a.mp3' : prepared }
  })
  const opened: string[] = []
  const open = async (path: string) => {
    opened.push(path)
    const answer = sound()
    return answer.ok ? success(answer) : refusal({ code: -2, httpStatusCode: answer.status })
  }
  const downloaded: string[] = []
  const fetcher = {
    async downloadFile(url: string, { cacheFilePath = '' }) {
      downloaded.push(url)
      if (!server.isThere || url.endsWith('/lost.mp3')) return undefined
      await files.write(cacheFilePath, `${url} ${server.ttsVersion}`.padEnd(60))
      return cacheFilePath
    },
  }
  const config = { baseUrl: 'https://api.example.com/api', serverConfig: server }
  const clock = new FakeClock()
  const client = new TtsClient(
    Object.assign(http, { open } as Pick<HttpManager, 'open'>),
    fetcher,
    files,
    config,
    clock,
  )
  const dictionary = { pronunciationMode: 'female' }
  const voice = new VoiceFiles(files, client, config, dictionary)
  const read = async (source: VoiceSource) => {
    const found = await voice.open(source)
    return found && (await new Response(found.data).text()).trim()
  }
  return { server, files, http, clock, opened, downloaded, dictionary, voice, read }
}

const mp3 = (text: string) =>
  new Response(new Blob([new Uint8Array([0xff, 0xf3]), text.padEnd(60)]), { headers: { 'content-type': 'audio/mpeg' } })

const apple = WordVoiceSource.fromText('apple')

test('what was heard once is there without a server', async () => {
  const { server, voice, read } = start()
  expect(await voice.isCached(apple)).toBe(false)
  expect(await read(apple)).toBe('https://assets.example.com/speech/a.mp3 1')
  server.isThere = false
  expect(await read(apple)).toBe('https://assets.example.com/speech/a.mp3 1')
  expect([await voice.isCached(apple), await voice.prepareAudio(apple)]).toEqual([true, true])
  expect(await read(WordVoiceSource.fromText('pear'))).toBeUndefined()
  expect(await voice.prepareAudio(WordVoiceSource.fromText('pear'))).toBe(false)
})

test('a sound that was prepared is played without looking for its file, and a damaged one is fetched anew', async () => {
  const { files, voice, read, downloaded } = start()
  await voice.prepareAudio(apple)
  const { info } = files
  files.info = () => new Promise(() => {}) // a phone that is busy
  expect(await voice.isCached(apple)).toBe(true)
  const found = await voice.open(apple)
  files.info = info
  await voice.drop(found?.path ?? '')
  expect(await read(apple)).toBe('https://assets.example.com/speech/a.mp3 1')
  expect(downloaded).toHaveLength(2)
})

test('of what was prepared, the oldest is no longer at hand, and what was prepared again is new', async () => {
  const { files, voice } = start()
  const words = Array.from({ length: 12 }, (_, index) => WordVoiceSource.fromText(`word ${index}`))
  for (const source of [apple, ...words.slice(1), apple, ...words.slice(0, 1)]) await voice.prepareAudio(source)
  files.info = async () => undefined // a file that is gone
  expect(await voice.isCached(apple)).toBe(true)
  expect(await voice.isCached(WordVoiceSource.fromText('word 1'))).toBe(false)
})

test('a sound that is forgotten is gone, also when it was prepared', async () => {
  const { voice } = start()
  await voice.prepareAudio(apple)
  await voice.forget(apple)
  expect(await voice.isCached(apple)).toBe(false)
})

test("a language that the server doesn't speak is asked for once in a while", async () => {
  const { http, clock, voice, read } = start()
  for (const word of ['苹果', '梨']) expect(await read(WordVoiceSource.fromTranslation(word, 'zh_CN'))).toBeUndefined()
  expect(await voice.prepareAudio(WordVoiceSource.fromTranslation('李子', 'zh_CN'))).toBe(false)
  expect(http.paths).toEqual(['/v2/tts/create'])
  expect(await voice.prepareAudio(apple)).toBe(true)
  await clock.advance(60_000) // it may have refused that text alone
  await read(WordVoiceSource.fromTranslation('梨', 'zh_CN'))
  expect(http.paths).toHaveLength(3)
})

test('all who want the same sound at a time share one request', async () => {
  const { http, voice } = start()
  expect(await Promise.all([voice.prepareAudio(apple), voice.prepareAudio(apple), voice.open(apple)])).toHaveLength(3)
  expect(http.paths).toEqual(['/v2/tts/create'])
})

test('after a new revision the old sound still plays, until the new one is there', async () => {
  const { server, voice, read, files } = start()
  await voice.prepareAudio(apple)
  server.ttsVersion = '2.0'
  server.isThere = false
  expect(await read(apple)).toMatch(/ 1$/)
  server.isThere = true
  expect(await read(apple)).toMatch(/ 1$/) // and brings the new one
  await expect.poll(() => read(apple)).toMatch(/ 2.0$/)

  for (const { path } of await files.list('documents'))
    if (path.endsWith('active.json')) await files.write(path, '{"path":')
  server.ttsVersion = '3'
  expect(await read(apple)).toMatch(/ 3$/)
})

test('each sound has a file of its own', async () => {
  const { voice, files, dictionary } = start()
  const sources = [
    apple,
    WordVoiceSource.fromText('apple', { language: 'en-GB' }),
    WordVoiceSource.fromText('apple', { gender: 'male' }),
    WordVoiceSource.fromText('apple.'),
    WordVoiceSource.fromText('apple.mp3'),
    WordVoiceSource.fromSpellWord('apple'),
    WordVoiceSource.fromID('apple'),
    WordVoiceSource.fromAddress('https://a.example.com/sound?name=apple'),
    WordVoiceSource.fromAddress('https://a.example.com/sound?name=pear'),
    WordVoiceSource.fromAddress('https://b.example.com/sound?name=apple'),
  ]
  for (const source of sources) await voice.prepareAudio(source)
  const sounds = async () => (await files.list('documents')).filter(({ path }) => !path.endsWith('active.json')).length
  expect(await sounds()).toBe(sources.length)

  dictionary.pronunciationMode = 'male' // the learner's own choice is that of the third one
  expect(await voice.isCached(apple)).toBe(true)
})

test('a spelled word is escaped in what the server gets', async () => {
  const { http, voice } = start()
  await voice.prepareAudio(WordVoiceSource.fromSpellWord('R&B'))
  expect(http.requests[0]?.options.form).toEqual({
    text: '<spell split-time="300">R&amp;B</spell>',
    language: 'en-US',
    gender: 'female',
  })
})

const reply = WordVoiceSource.fromStream('How are you?')
const streaming = { mode: 'stream', streamUrl: '/api/v1/tts/stream?id=1' }

test('streamed speech is handed on as it comes, and kept', async () => {
  const { server, opened, voice, read } = start(streaming)
  expect(await read(reply)).toContain('streamed')
  expect(opened).toEqual(['/v1/tts/stream?id=1']) // the client knows where the API lies
  server.isThere = false
  await expect.poll(() => voice.isCached(reply)).toBe(true)
  expect(await read(reply)).toContain('streamed')
})

test('speech whose first bytes come one by one is heard as it comes, too', async () => {
  const { http, read } = start(streaming, () => {
    const pieces = [[0xff], [0xf3], [...new TextEncoder().encode('streamed'.padEnd(60))]]
    const pull = (controller: ReadableStreamDefaultController) => {
      const piece = pieces.shift()
      if (piece) controller.enqueue(new Uint8Array(piece))
      else controller.close()
    }
    return new Response(new ReadableStream({ pull }), { headers: { 'content-type': 'audio/mpeg' } })
  })
  expect(await read(reply)).toContain('streamed')
  expect(http.paths).toEqual(['/v1/tts/stream/prepare'])
})

test('speech that breaks off is not kept', async () => {
  const { voice } = start(streaming, () => {
    const pieces = [new Uint8Array(5000).fill(0xff, 0, 1).fill(0xfb, 1, 2)]
    const pull = (controller: ReadableStreamDefaultController) => {
      const piece = pieces.shift()
      if (piece) controller.enqueue(piece)
      else controller.error(new Error('connection lost'))
    }
    return new Response(new ReadableStream({ pull }), { headers: { 'content-type': 'audio/mpeg' } })
  })
  expect(await voice.prepareAudio(reply)).toBe(false)
  expect(await voice.isCached(reply)).toBe(false)
})

test('speech that the server has already comes as a file', async () => {
  const { downloaded, read } = start({ mode: 'cache', audioUrl: '/speech/b.mp3' })
  await read(reply)
  expect(downloaded).toEqual(['https://assets.example.com/speech/b.mp3'])
})

const excuse = (type: string) => () => new Response('{"code":500}', { headers: { 'content-type': type } })

test.each([
  ['is refused', null, undefined],
  ['is a file that has got lost', { mode: 'cache', audioUrl: '/speech/lost.mp3' }, undefined],
  ['leads nowhere', { mode: 'stream', streamUrl: 'ftp://example.com/a' }, undefined],
  ['fails', streaming, () => new Response(null, { status: 404 })],
  ['is empty', streaming, () => new Response(null, { headers: { 'content-type': 'audio/mpeg' } })],
  ['is an excuse', streaming, excuse('application/json')],
  ['is an excuse that calls itself sound', streaming, excuse('audio/mpeg')],
])('where a stream %s, the speech is created as a whole', async (_, prepared, sound) => {
  const { http, read } = start(prepared, sound)
  expect(await read(reply)).toBe('https://assets.example.com/speech/a.mp3 1')
  expect(http.paths).toEqual(['/v1/tts/stream/prepare', '/v2/tts/create'])
  expect(http.requests.at(-1)?.options.timeouts).toBeUndefined() // a long text takes longer than a word
})
