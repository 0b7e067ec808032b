/*
 * Starts one backend for all tests and speaks to it over HTTP as an app would, while a small local
 * server plays the one that hears recordings. Most requests come from the same learner, whose
 * articles stay from test to test, so texts and film ids have to differ between tests unless they
 * are meant to meet. An article is made after the request that creates it has been answered, so
 * tests wait with finished before they look at the result. The switch isListening is shared as
 * well, and tests that need it set it themselves or rely on how it starts. The tests of divideBook
 * call it directly.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { parse } from 'valibot'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type Article, articleSchema } from '#/model/articles/Article'
import { ArticleSentence, articleSentencesSchema } from '#/model/articles/ArticleSentence'
import { ask, signIn } from '../ask'
import { type Backend, startBackend } from '../server'
import { divideBook } from './divideBook'

/** Writes down what was said, once it has recovered. */
let isListening = false
/**
 * Answers each request with the same single sentence, or with 503 while isListening is false. What
 * was uploaded makes no difference, so a film can be the four letters 'film'.
 */
const listener = createServer((request, response) => {
  // The body has to be read off even though nobody looks at it: without resume, 'end' wouldn't
  // come and the request would stay unanswered.
  request.resume().on('end', () => {
    const segments = [{ start: 0.5, end: 2, text: 'The old clock stopped.' }]
    if (isListening) response.end(JSON.stringify({ text: 'The old clock stopped.', segments }))
    else response.writeHead(503).end()
  })
})

let backend: Backend
let token: string
beforeAll(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {}) // of articles that are meant to fail
  // Port 0 lets the system choose a free one. The listener must be up before the backend starts,
  // because its address with that port goes into the backend's settings.
  await new Promise<void>((done) => listener.listen(0, '127.0.0.1', done))
  const { port } = listener.address() as AddressInfo
  backend = await startBackend({ languageServers: { hearing: { url: `http://127.0.0.1:${port}/v1`, model: 'ear' } } })
  token = await signIn(backend)
})
afterAll(async () => {
  await backend.close()
  listener.close()
})

const get = (path: string) => ask(backend, 'GET', path, { token })
const post = (path: string, json: object) => ask(backend, 'POST', path, { json, token })
const upload = (path: string, file: File) => {
  const form = new FormData()
  form.set('file', file)
  return ask(backend, 'POST', path, { form, token })
}

/**
 * Takes the answer to a request or an article wrapped as { result }, since only the id is read
 * from it. It asks until the article is no longer PROCESSING, so it returns FAILED ones too and
 * the test has to check the status. After a retry it must be called again: the article it gave
 * before is a copy from that time.
 */
async function finished({ result }: { result: unknown }): Promise<Article> {
  const { id } = parse(articleSchema, result)
  const find = async () => parse(articleSchema, (await get(`/v4/learn/article/info?id=${id}`)).result)
  await expect.poll(async () => (await find()).status).not.toBe('PROCESSING')
  return find()
}

/**
 * The sentences aren't in the article but in a file at its sentencesUrl. An article that was made
 * again has to be fetched anew before this, or the address may be that of the earlier making.
 */
const readSentences = async (article: Article) =>
  parse(articleSentencesSchema, await (await fetch(article.sentencesUrl ?? '')).json())

test('a text with Chinese in it never becomes all Chinese', async () => {
  const form = new FormData()
  form.set('text', 'Yesterday I went to the park with my friend. 我们还吃了冰淇淋。')
  const answer = await ask(backend, 'POST', '/v1/learn/text/translate', { form, token })
  // The apostrophe in the expected words is the curly one, and a straight one wouldn't match.
  expect(answer).toMatchObject({ message: expect.stringContaining('can’t be translated here') })
})

test('a search finds what is about it before what only mentions it', async () => {
  // No title is sent, so the first line becomes it. The first article has the word in its title,
  // the second only in its text.
  for (const text of ['Jane’s Wombat\nIt digs.', 'The zoo\nIt has a wombat, too.'])
    await post('/v3/learn/article/create', { text })
  const titles = async (order: string) => {
    const { result } = await get(`/v4/learn/article/list?keyword=Wombat${order}`)
    return (result as { records: Article[] }).records.map(({ title }) => title)
  }
  // By age the order would be the other way round, as the next line shows with the newest first.
  // So this order can only come from how well each one fits the word.
  expect(await titles('')).toEqual(['Jane’s Wombat', 'The zoo'])
  expect(await titles('&sortBy=addTime')).toEqual(['The zoo', 'Jane’s Wombat'])
})

test('a text becomes sound, with the time of each word', async () => {
  const text = 'Mia has a red kite.\nToday the wind is strong — she can’t hold it!'
  const created = await post('/v3/learn/article/create', { text, voice: 'Emily', vocabularyLevel: 'A1' })
  // The title is the first line without its full stop. There is no address for the sound yet, as
  // this answer comes before the making.
  expect(created.result).toMatchObject({ status: 'PROCESSING', title: 'Mia has a red kite', audioUrl: null })
  const article = await finished(created)
  expect(article).toMatchObject({ status: 'DONE', failure: null, vocabularyLevel: 'A1' })

  const sentences = await readSentences(article)
  expect(sentences.map(({ sentence }) => sentence)).toEqual(text.split('\n'))
  const words = sentences.flatMap(({ parts }) => parts ?? [])
  // The parts carry the spaces and the punctuation as well: joined, they give the whole text
  // except for its line break.
  expect(words.map(({ part }) => part).join('')).toBe(text.replace('\n', ''))
  // The indexes count in the whole text, line break included. The first line has 19 characters, so
  // the second begins at 20. Times run on from one sentence to the next, and the first word is
  // compared with 0.
  for (const [index, { part, startIndex, endIndex, start, end }] of words.entries()) {
    expect(text.slice(startIndex, endIndex)).toBe(part)
    expect(start).toBeGreaterThanOrEqual(words[index - 1]?.end ?? 0)
    expect(end).toBeGreaterThanOrEqual(start)
  }
  // The loop above would also pass if each time were 0, so this asks for a real length, in
  // milliseconds.
  expect(ArticleSentence.getDurationMs(sentences[0] as ArticleSentence)).toBeGreaterThan(700)
  expect(article.audioDuration).toBeGreaterThan(words.at(-1)?.end ?? 0)

  // Both ends of a range count, so 0-99 is 100 bytes. Players ask like this when they jump within
  // a sound, and 206 tells them that they got a part and not the whole.
  const part = await fetch(article.audioUrl ?? '', { headers: { range: 'bytes=0-99' } })
  expect(part.status).toBe(206)
  expect((await part.arrayBuffer()).byteLength).toBe(100)
  const head = await fetch(article.audioUrl ?? '', { method: 'HEAD' })
  expect(head.headers.get('etag')).toBeTruthy()
})

test('the Chinese lines of a text are its translation, also after a sentence was corrected', async () => {
  const text = 'The old clock stoped.\n老钟停了。\nNobody in our village cared.\n村里谁也不在乎。'
  const article = await finished(await post('/v3/learn/article/create', { text }))
  expect(await readSentences(article)).toMatchObject([
    { sentence: 'The old clock stoped.', translation: '老钟停了。' },
    { sentence: 'Nobody in our village cared.', translation: '村里谁也不在乎。' },
  ])
  // The correction has no Chinese lines. The second sentence is the same as before, so it has to
  // get its translation from the first version.
  const content = 'The old clock stopped.\nNobody in our village cared.'
  await post('/v3/learn/article/retry', { id: article.id, content })
  expect((await readSentences(await finished({ result: article })))[1]).toMatchObject({
    translation: '村里谁也不在乎。',
  })
})

test('a text without English fails and says why; with another text it is made after all', async () => {
  const failed = await finished(await post('/v3/learn/article/create', { text: '老钟停了。' }))
  expect(failed).toMatchObject({ status: 'FAILED', failure: 'noEnglish' })
  // The same article is used again: making it anew clears the failure, which is why null is
  // expected below.
  await post('/v3/learn/article/retry', { id: failed.id, content: 'The old clock stopped.' })
  expect(await finished({ result: failed })).toMatchObject({ status: 'DONE', failure: null })
})

test('a text that is sent again, since the answer got lost, is one article', async () => {
  const text = 'Nobody heard the answer.'
  const create = async (wish: object) => parse(articleSchema, (await post('/v3/learn/article/create', wish)).result).id
  const id = await create({ text })
  expect(await create({ text })).toBe(id)
  // The level belongs to the wish, so the same text at another level is another article.
  expect(await create({ text, vocabularyLevel: 'C1' })).not.toBe(id)
})

test('a story or a short document that is wished for again, since the answer got lost, is made once', async () => {
  const idOf = ({ result }: { result: unknown }) => parse(articleSchema, result).id
  const tell = (wish: object) => post('/v1/learn/article/createByAI', { theme: 'friendship', ...wish })
  // The story is finished before it is wished for again, so the repeated wish has to find one that
  // is DONE, not merely one in the making.
  const owl = await finished(await tell({ character: 'an old owl' }))
  expect(idOf(await tell({ character: 'an old owl' }))).toBe(owl.id)
  expect(idOf(await tell({ character: 'a young owl' }))).not.toBe(owl.id)
  expect(idOf(await tell({}))).not.toBe(idOf(await tell({}))) // two surprises

  // The second file goes out after the first answer is in. Each call builds a new File, so the two
  // can only be matched by what they hold, such as name and text.
  const send = (text: string) => upload('/v3/learn/article/create-from-file', new File([text], 'Owls.txt'))
  expect(idOf(await send('The owl is asleep.'))).toBe(idOf(await send('The owl is asleep.')))
})

test('a text that is changed while the old one is being spoken is not lost in silence', async () => {
  const created = await post('/v3/learn/article/create', { text: 'The loud clock stopped.' })
  const change = { id: (created.result as Article).id, content: 'The new clock stopped.' }
  // An article can be made anew only from DONE or FAILED. This retry arrives while the first text
  // is still being made, so it is refused with 400 and the app can tell the learner.
  expect(await post('/v3/learn/article/retry', change)).toMatchObject({ code: 400 })
  await finished(created)
  // The very same change is accepted once the first making is over.
  expect((await post('/v3/learn/article/retry', change)).code).toBe(200)
  expect((await finished(created)).content).toBe(change.content)
})

test('a story has the hero and the place that the learner wished for', async () => {
  const wish = { character: 'a grey cat', place: 'London', theme: 'adventure', vocabularyLevel: 'A2' }
  const article = await finished(await post('/v1/learn/article/createByAI', wish))
  expect(article.content).toContain('a grey cat')
  expect(article.content).toContain('in London')
  // Sentences without a translation are left out of the count, so a story with only English
  // sentences would fail here.
  expect((await readSentences(article)).filter(({ translation }) => translation).length).toBeGreaterThan(5)
})

test('a film is heard once the server listens, and is one article however often it is handed in', async () => {
  const { result: url } = await upload('/v1/upload', new File(['film'], 'clock.mp4'))
  const wish = { url, subtitle: '', title: 'Clock', from: 'local-file', fromId: 'abc' }
  // The listener still answers 503 at this point, since isListening starts as false and no test
  // before this one sets it. That is where serverBusy comes from.
  const created = await post('/v1/learn/article/createByUrl', wish)
  const failed = await finished(created)
  expect(failed).toMatchObject({ status: 'FAILED', failure: 'serverBusy', videoUrl: url })
  isListening = true
  await post('/v3/learn/article/retry', { id: failed.id })
  // Handing the film in again leads to the article that was just retried, by its from and fromId,
  // and not to a second one. Hence the id of the failed article below.
  const article = await finished(await post('/v1/learn/article/createByUrl', wish))
  expect(article).toMatchObject({ id: failed.id, status: 'DONE', content: 'The old clock stopped.' })
  expect(await readSentences(article)).toMatchObject([{ start: 0.5, end: 2 }])
})

test('subtitles spare a recording the listening, also when they are found later', async () => {
  const { result: url } = await upload('/v1/upload', new File(['sound'], 'clock.mp3'))
  // The test before left the listener on. With it off, the recording first fails, and whatever is
  // made of it afterwards can't have come from listening.
  isListening = false
  const failed = await finished(
    await post('/v1/learn/article/createByUrl', { url, from: 'local-file', fromId: 'def', title: 'Clock' }),
  )
  expect(failed.status).toBe('FAILED')
  // Several habits of subtitle files in one: a comma or a full stop before the milliseconds, tags,
  // Windows line ends, a Chinese line under the English one and no line break at the end.
  // 00:00:03,500 becomes 3.5 seconds and 00:01:00.000 becomes 60.
  const subtitle =
    '1\r\n00:00:01,000 --> 00:00:03,500\r\n<i>It is</i> late.\r\n很晚了。\r\n\r\n2\r\n00:01:00.000 --> 00:01:02.000\r\nGo home!'
  // With the same from and fromId as the failed one, the subtitles go to that article, which is
  // then made without another upload.
  const wish = { url, subtitle, title: 'Clock', from: 'local-file', fromId: 'def' }
  const article = await finished(await post('/v1/learn/article/createByUrl', wish))
  expect(article).toMatchObject({ id: failed.id, audioUrl: url, videoUrl: null })
  expect(await readSentences(article)).toMatchObject([
    { sentence: 'It is late.', translation: '很晚了。', start: 1, end: 3.5 },
    { sentence: 'Go home!', start: 60, end: 62 },
  ])
  // The new text has as many lines as there were sentences, and each line takes over the times of
  // the one it replaces, even where a word was added.
  await post('/v3/learn/article/retry', { id: article.id, content: 'It is late!\nGo back home!' })
  expect(await readSentences(await finished({ result: article }))).toMatchObject([
    { sentence: 'It is late!', start: 1, end: 3.5 },
    { sentence: 'Go back home!', start: 60, end: 62 },
  ])
  await post(`/v3/learn/article/delete?id=${article.id}`, {})
  // No other article of this learner uses the file, so deleting this one releases the upload too.
  expect((await fetch(String(url))).status).toBe(404)
})

/**
 * The site is told by 'youtu' in the address and anything else counts as the other one. So the
 * short b23.tv link goes out as bilibili-url, and youtu.example as youtube-url although it is no
 * such site.
 */
const importFilm = (url: string) =>
  post('/v1/learn/article/createByUrl', {
    url,
    from: url.includes('youtu') ? 'youtube-url' : 'bilibili-url',
    fromId: '',
  })

test('a film of another site is one article, with a voice that says the same at the same times', async () => {
  // The short address with a starting time and the full one that is handed in at the end both lead
  // to the id tavrino-001, and so to one article.
  const created = await importFilm('https://youtu.be/tavrino-001?t=5')
  const article = await finished(created)
  const videoUrl = 'https://www.youtube.com/watch?v=tavrino-001'
  expect(article).toMatchObject({ title: 'The Red Kite', from: 'youtube-url', fromId: 'tavrino-001', videoUrl })
  const sentences = await readSentences(article)
  expect(sentences[1]).toMatchObject({ sentence: 'Today the wind is strong.', translation: '今天风很大。' })
  expect((await fetch(article.coverImage ?? '')).headers.get('content-type')).toBe('image/png')
  expect((await fetch(article.audioUrl ?? '')).headers.get('content-type')).toBe('audio/mpeg')
  // The spoken sound must reach beyond the start of the last sentence, or there would be nothing
  // to hear at that place.
  expect(article.audioDuration).toBeGreaterThan(sentences.at(-1)?.start ?? 0)
  expect((await importFilm(videoUrl)).result).toMatchObject({ id: article.id })
})

test('a short link leads to a part of a film, which is written down where it has no subtitles', async () => {
  // The site answers properly here and just has no subtitles to offer, which must lead to
  // listening and not to a failure.
  const noSubtitles = { answer: () => Response.json({ code: 0, data: { subtitle: { subtitles: [] } } }) }
  const stop = backend.behave('/standins/bilibili/x/player/v2', noSubtitles)
  // The subtitle test switched the listener off, and this film can't be written down without it.
  isListening = true
  const article = await finished(await importFilm('https://b23.tv/01'))
  // The changed answer has to last until the article is finished, as the making goes on after the
  // request has been answered.
  stop()
  expect(article).toMatchObject({
    title: 'The Red Kite',
    fromId: 'BV1tavrino01_p1_c1',
    content: 'The old clock stopped.',
  })
})

test('what is no film, or what can not be reached, becomes no article', async () => {
  const count = async () => ((await get('/v1/learn/article/stat')).result as { total: number }).total
  const before = await count()
  const stop = backend.behave('/standins/youtube/oembed', { status: 503 })
  // While the site answers 503, nobody can tell whether the film exists, so the learner gets
  // another message than for a film that isn't there.
  const messages = [await importFilm('https://youtu.be/tavrino-002')]
  stop()
  // An unknown film, a part that the film doesn't have, and a host that only resembles the real
  // one. They are asked for after stop, so the site's usual answers decide.
  for (const url of [
    'https://youtu.be/tavrino-999',
    'https://www.bilibili.com/video/BV1tavrino01?p=4',
    'https://youtu.example/x',
  ])
    messages.push(await importFilm(url))
  // Only the first sentence of each message is compared, up to its full stop.
  expect(messages.map(({ code, message }) => [code, message?.split('.')[0]])).toEqual([
    [400, 'The site of this film doesn’t answer'],
    ...Array(3).fill([400, 'There is no film at this address that can be played here']),
  ])
  // These films are refused in the request itself, so not even a FAILED article is left behind.
  expect(await count()).toBe(before)
})

test('a long document becomes a library that grows by batches', async () => {
  const paragraph = 'The old clock in the middle of the town had stopped many years ago, and nobody knew why. '.repeat(
    10,
  )
  // Each paragraph has 889 characters. Fifteen of them make the eight segments expected below,
  // which fits two to a segment and one left over.
  const book = Array.from({ length: 15 }, () => paragraph.trim()).join('\n')
  const send = () => upload('/v3/learn/article/create-from-file', new File([book], 'The Clock.txt'))
  const { result } = await send()
  expect((await send()).result).toEqual(result) // the answer got lost
  const { albumId, fileAlbumGeneration } = result as { albumId: string; fileAlbumGeneration: { generationId: string } }
  expect(fileAlbumGeneration).toMatchObject({ totalSegments: 8, generatedCount: 3, canGenerateNext: true })
  // Each batch is asked for by the generationId that came with the batch before. Two such requests
  // at once must get the same answer, or a second tap would make a batch of its own. The progress
  // returned here holds the id for the next call.
  const goOn = async (generationId: string) => {
    const next = { albumId, generationId, limit: 3 }
    // The first answer got lost, and the learner tapped again before it was late.
    const answers = await Promise.all([1, 2].map(() => post('/v1/learn/pdf-album/generate-next', next)))
    const [one, other] = [...answers, await post('/v1/learn/pdf-album/generate-next', next)].map(({ result }) => result)
    expect(other).toEqual(one)
    return (one as typeof result & { fileAlbumGeneration: typeof fileAlbumGeneration }).fileAlbumGeneration
  }
  const second = await goOn(fileAlbumGeneration.generationId)
  expect(second).toMatchObject({ generatedCount: 6, canGenerateNext: true })
  // The limit is 3, but after 3 + 3 of 8 only two are left, so the last batch is smaller and ends
  // the library.
  expect(await goOn(second.generationId)).toMatchObject({ generatedCount: 8, status: 'DONE', canGenerateNext: false })
  // Sorted by order, desc puts the first segment on top. The last check depends on that: joined by
  // line breaks from top to bottom, the contents must give the book back exactly.
  const list = await get(`/v4/learn/article/list?albumId=${albumId}&sortBy=order&sortOrder=desc`)
  const { records } = list.result as { records: Article[] }
  expect(records.map(({ title }) => title).slice(0, 2)).toEqual(['The Clock (1/8)', 'The Clock (2/8)'])
  expect(records.map(({ content }) => content).join('\n')).toBe(book)
})

test('a document is divided between its sentences where a paragraph is too long', () => {
  // One paragraph of 8099 characters without a line break, so it can only be cut between
  // sentences. The full stop of 'Mr.' is the trap: a cut after it would make a piece begin with
  // 'Lee'.
  const book = 'I met Mr. Lee in the town. '.repeat(300).trim()
  const pieces = divideBook(book)
  expect(pieces.join(' ')).toBe(book)
  for (const piece of pieces) expect(piece).toMatch(/^I met .* town\.$/)
})

test('a heading begins a piece and never ends one', () => {
  const chapter = 'I met Mr. Lee in the town. '.repeat(70).trim()
  const pieces = divideBook(`Chapter One\n${chapter}\n\nChapter Two\nThe Boat\n${chapter}`)
  // The empty line between the chapters goes away. 'Chapter Two' and 'The Boat' are both short
  // lines without a full stop, and both stay with the text that follows, though the first piece
  // would be a place for them.
  expect(pieces).toEqual([`Chapter One\n${chapter}`, `Chapter Two\nThe Boat\n${chapter}`])
})

test('a document of countless short lines is divided as quickly as any other', () => {
  // Two million lines become 4000 pieces, 500 lines to a piece on average. Work that grew with the
  // square of the number of lines wouldn't finish within the time a test has.
  expect(divideBook('a\n'.repeat(2_000_000))).toHaveLength(4000)
})

test('no line of a long document from Windows gets lost, however it ends', () => {
  const line = 'In the town I met Mr. Lee, who had been there since 1984. '.repeat(60).trim()
  // Only the words are compared, since the kind of white space between them may change where the
  // text is cut or a Windows line end is replaced.
  const words = (text: string) => text.split(/\s+/)
  expect(words(divideBook(`${line}\r\n${line}\r\nThe end`).join(' '))).toEqual(words(`${line} ${line} The end`))
})

test('a text that would keep all others waiting is refused', async () => {
  // 23 characters 5000 times are 115,000.
  const text = 'The old clock stopped. '.repeat(5000)
  const refusal = { code: 400, message: 'The text is too long.' }
  expect(await post('/v3/learn/article/create', { text })).toMatchObject(refusal)
  // There is no article 'x', yet the answer is about the length: the text is measured before the
  // article is looked for.
  expect(await post('/v3/learn/article/retry', { id: 'x', content: text })).toMatchObject(refusal)
  // Eighty times that text is over nine million characters, and here the answer is 413, the status
  // for a request that is too large.
  expect(await post('/v1/learn/album/create', { name: text.repeat(80) })).toMatchObject({ code: 413 })
})

test('a new learner finds articles of the own level, and nobody sees those of others', async () => {
  const other = await signIn(backend, 'device-2')
  // The level has to be saved before the first list is asked for. The gifts are chosen by level
  // when the favorites are first read, and then stay as they are.
  await ask(backend, 'POST', '/v1/user/vocabulary/save', { form: { level: 'B1' }, token: other })
  const headers = { 'accept-language': 'zh-CN' }
  // With the Chinese accept-language, title holds the Chinese title and enTitle the English one.
  const list = async (query = '') => {
    const answer = await ask(backend, 'GET', `/v4/learn/article/list?source=all${query}`, { token: other, headers })
    return answer.result as { records: Article[]; totalCount: number; page: object }
  }
  const { records } = await list()
  expect(records).toHaveLength(6)
  expect(records[0]).toMatchObject({
    vocabularyLevel: 'B1',
    isFavorite: true,
    enTitle: 'There Is No Lead in Your Pencil',
  })
  expect(records[0]?.title).toBe('铅笔里没有铅')
  const opened = await ask(backend, 'GET', `/v4/learn/article/info?id=${records[2]?.id}`, { token: other })
  expect(opened.result).toMatchObject({ addTime: records[2]?.addTime }) // it keeps its place
  // The page goes on after the fourth record, so it holds the fifth and sixth. That is fewer than
  // the four it may hold, hence nothing comes next, while totalCount still counts the whole list.
  expect(await list(`&pageSize=4&lastListId=${records[3]?.id}`)).toMatchObject({
    records: records.slice(4).map(({ id }) => ({ id })),
    page: { isHaveNext: false },
    totalCount: 6,
  })
  // A published article leaves the list of this learner alone. Its row stays with an empty date,
  // so no new gifts are handed out and five remain.
  await ask(backend, 'POST', `/v3/learn/article/delete?id=${records[0]?.id}`, { token: other })
  expect((await list()).totalCount).toBe(5)
  const any = await ask(backend, 'GET', '/v4/learn/article/info?id=0', { token: other })
  expect(any.result).toMatchObject({ vocabularyLevel: 'B1', status: 'DONE' }) // for whoever has none to begin with

  const own = parse(articleSchema, (await post('/v3/learn/article/create', { text: 'My secret.' })).result)
  const asked = await ask(backend, 'GET', `/v4/learn/article/info?id=${own.id}`, { token: other })
  expect(asked.code).toBe(404)
  // Deleting somebody else's article only touches the own list, so the owner still finds it
  // afterwards.
  await ask(backend, 'POST', `/v3/learn/article/delete?id=${own.id}`, { token: other })
  expect((await get(`/v4/learn/article/info?id=${own.id}`)).code).toBe(200)
})

test('each learner’s plays are counted apart, once each', async () => {
  const { result } = await get('/v4/learn/article/list?type=favorite')
  const { id = '' } = (result as { records: Article[] }).records[0] ?? {}
  const played = { id, sessionId: 'first' }
  // The same session is sent twice: the first time it counts, the second time the answer says that
  // it didn't, and playCount stays at 1.
  for (const counted of [true, false])
    expect((await post('/v4/learn/article/play/complete', played)).result).toEqual({ playCount: 1, counted })
  const other = await signIn(backend, 'device-3')
  const asked = await ask(backend, 'GET', `/v4/learn/article/info?id=${id}`, { token: other })
  expect(asked.result).toMatchObject({ playCount: 0 })
})

test('the day tells which articles were studied', async () => {
  const { id } = parse(articleSchema, (await post('/v3/learn/article/create', { text: 'My day.' })).result)
  // The session names the article by its id alone, so the title in the day's detail has to be
  // looked up. The day is the date that is sent along, not the one on which the test runs.
  const session = { resourceType: 'article', resourceId: id, activityType: 'article', durationMs: 90_000 }
  await post('/v1/study/session', { ...session, sessionId: 's', date: '2027-01-01' })
  const { result } = await get('/v1/study/daily-detail?date=2027-01-01')
  expect(result).toMatchObject({ items: [{ resourceTitle: 'My day', albumId: null }] })
})

// These reach the backend in different shapes. fetch itself takes %2e for a dot and shortens the
// path before sending, while %2f stays encoded until the backend decodes it. __proto__ is a name
// that plain objects answer to without anybody having stored it.
test.each(['%2e%2e', '%2e', '..%2f..', '__proto__'])(
  'nobody reaches the other files of the backend by %s',
  async (id) => {
    for (const name of ['accounts.json', 'articles.json'])
      expect((await fetch(`${backend.url}/assets-host/articles/${id}/${name}`)).status).toBe(404)
  },
)

test('the sound of a published article is made when it is first wanted', async () => {
  const { result } = await get('/v4/learn/article/list?type=favorite')
  const [article] = (result as { records: Article[] }).records
  const sentences = await readSentences(article as Article)
  // The times must be there before the sound has been asked for, so reading the sentences has to
  // be enough to have them worked out.
  expect(sentences.every(({ translation, end }) => translation && end > 0)).toBe(true)
  expect((await fetch(article?.audioUrl ?? '')).headers.get('content-type')).toBe('audio/mpeg')
})
