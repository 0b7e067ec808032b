import { randomUUID } from 'node:crypto'
import { basename, extname } from 'node:path'
import { type Context, Hono } from 'hono'
import { nullish, number, string } from 'valibot'
import { jsonObject, record } from '#/base/schema'
import type { Article } from '#/model/articles/Article'
import type { ShareModel } from '#/model/articles/ShareModel'
import {
  answer,
  type Env,
  explain,
  fewWords,
  needsAccount,
  prefersChinese,
  readBody,
  refuse,
  refuseForToday,
  unreadable,
} from '../answers'
import { sentencesName, soundName } from '../articles/ArticleFiles'
import type { ArticleOrder, ListedArticle, StoredArticle } from '../articles/ArticleShelves'
import { divideBook } from '../articles/divideBook'
import { published } from '../articles/published'
import { makeTitle, titleOf } from '../articles/titles'
import { digest } from '../digest'
import { sendStored } from '../files/sendFile'
import type { Film } from '../films/FilmSites'
import { hasAll } from '../hasAll'
import { joinWrappedLines } from '../language/joinWrappedLines'
import { articlesOf, findLibrary } from '../libraries/contents'
import type { Library, LibraryDocument } from '../libraries/Shelf'
import { authorOf } from '../share/authorOf'
import { sharesOf } from '../share/shareOf'
import { harmless } from './assets'
import { describeDocument } from './libraries'

const usualPageSize = 20
/** Under which others get what a learner has recorded. */
const recordingName = 'recording'
const megabyte = 1024 * 1024
/** In characters, five times what the app takes. All others wait for the sound of a long one. */
const longestArticle = 100_000
/** Those of a day of talks. */
const longestSubtitles = 500_000
/** Five long novels. */
const longestBook = 5_000_000

type DescribedArticle = Partial<Article> & { id: string }

/** @param places of those in a library or group: the largest comes first. */
async function describeAll(c: Context<Env>, listed: readonly ListedArticle[], places?: ReadonlyMap<string, number>) {
  const { account, articles } = c.var
  const whole = await articles.shelves.readTexts(listed)
  const favorites = await articles.shelves.favoritesOf(account)
  const shares = await sharesOf(c, 'article', listed)
  const plays = await articles.shelves.countPlays(
    account,
    listed.map(({ id }) => id),
  )
  return Promise.all(
    whole.map((article) =>
      describeWith(c, article, {
        keptSince: favorites.get(article.id),
        playCount: plays.get(article.id) ?? 0,
        order: places?.get(article.id) ?? 0,
        shareInfo: shares.get(article.id) ?? null,
      }),
    ),
  )
}

const describe = async (c: Context<Env>, article: ListedArticle) =>
  (await describeAll(c, [article]))[0] as DescribedArticle

interface ReaderFacts {
  readonly keptSince: Date | undefined
  readonly playCount: number
  readonly order: number
  readonly shareInfo: ShareModel | null
}

async function describeWith(
  c: Context<Env>,
  article: StoredArticle,
  { keptSince, playCount, order, shareInfo }: ReaderFacts,
): Promise<DescribedArticle> {
  const { account, origin } = c.var
  const { id, title, source, revision } = article
  const isOwn = article.ownerId === account.id
  const key = published.has(id) ? '' : `?key=${await c.var.articles.keys.make(account.id, id)}`
  const file = (name: string) => (revision > 0 ? `${origin}/assets-host/articles/${id}/${name}${key}` : null)
  const recording =
    source.kind !== 'recording'
      ? null
      : isOwn
        ? `${origin}/assets-host/uploads/${source.file}`
        : file(`${recordingName}${extname(source.file)}`)
  const filmPage = source.kind === 'film' ? source.url : null
  return {
    id,
    title: titleOf(c, article),
    enTitle: title,
    status: article.status,
    failure: article.failure,
    addTime: (keptSince ?? article.addedAt).toISOString(), // the same wherever it is seen, or it moves in the learner's lists
    updateTime: article.updatedAt.toISOString(),
    audioUrl: recording ?? file(soundName(article)),
    videoUrl:
      source.kind === 'recording' && source.isFilm ? recording : article.from === 'youtube-url' ? filmPage : null,
    sentencesUrl: file(sentencesName(article)),
    subtitleUrl: null,
    audioRevision: String(revision),
    isFavorite: keptSince !== undefined,
    author: await authorOf(c, article),
    shareInfo,
    from: article.from,
    fromId: article.fromId,
    coverImage: article.picture ? file(article.picture) : null,
    // To others it would name the file on its owner's phone, or lead them to any address.
    fromExtra: isOwn ? (article.fromExtra as Article['fromExtra']) : null,
    order,
    content: article.content,
    vocabularyLevel: article.vocabularyLevel,
    isRecommended: published.has(id),
    audioDuration: article.duration,
    playCount,
  }
}

/** Turns the next pieces of a long document into articles of its library. */
async function continueLibrary(c: Context<Env>, library: Library, limit: number): Promise<LibraryDocument | null> {
  const { account, libraries, articles } = c.var
  const made: string[] = []
  const pieces = await libraries.takePieces(library, limit)
  const { document } = (await libraries.find(library.id)) ?? library
  if (!document) return null
  const { generatedCount: start, pieceCount, voice, vocabularyLevel } = document
  for (const [index, content] of pieces.entries()) {
    const title = `${library.name} (${start + index + 1}/${pieceCount})`
    const source = { kind: 'text', isManualFormat: false } as const
    made.push((await articles.shelves.add(account, { title, content, vocabularyLevel, voice, source })).id)
  }
  await libraries.addArticles(library, made)
  const grown = { ...document, generatedCount: start + made.length }
  await libraries.change(library, { document: grown })
  return grown
}

const describeGrowth = (albumId: string, document: LibraryDocument) => ({
  albumId,
  fileAlbumGeneration: describeDocument(document),
})

/** The app asks for this one when it has none for the learner to begin with. */
const anyArticle = '0'
const batchSize = 3
const choiceSchema = { voice: nullish(string(), ''), vocabularyLevel: nullish(string(), 'A2') }
const textSchema = record({ text: string(), autoFormat: nullish(string(), 'true'), ...choiceSchema })
const storySchema = record({
  character: nullish(string(), ''),
  place: nullish(string(), ''),
  twist: nullish(string(), ''),
  theme: nullish(string(), ''),
  other: nullish(string(), ''),
  length: nullish(string(), '150'),
  ...choiceSchema,
})
const recordingSchema = record({
  url: string(),
  subtitle: nullish(string(), ''),
  title: nullish(fewWords, ''),
  from: string(),
  fromId: string(),
  fromExtra: nullish(jsonObject, null),
  voice: nullish(string(), ''),
})
const rebuildSchema = record({
  id: string(),
  content: nullish(string(), null),
  vocabularyLevel: nullish(string(), null),
})
const nextSchema = record({ albumId: string(), generationId: string(), limit: nullish(number(), batchSize) })

/** So long after it was made, the same text again is meant to be the same article. */
const repeatedMs = 10 * 60 * 1000

const films = /\.(mp4|mov|avi|wmv|flv|mkv|webm)$/

async function listPage(c: Context<Env>, all: readonly ListedArticle[], places: ReadonlyMap<string, number>) {
  const { lastListId, page = '1', pageSize } = c.req.query()
  const size = Math.min(Number(pageSize) || usualPageSize, 10_000)
  const last = all.findIndex(({ id }) => id === lastListId)
  // The last one that the learner saw may have been deleted since.
  const start = last >= 0 ? last + 1 : lastListId ? (Number(page) - 1) * size : 0
  const records = all.slice(start, start + size)
  return {
    records: await describeAll(c, records, places),
    page: { isHaveNext: start + size < all.length },
    totalCount: all.length,
  }
}

const makers = ['/:version/learn/article/:way{create.*}', '/v1/learn/pdf-album/generate-next']
/** Of one account: far more than somebody brings at once, a series of podcasts, say. */
const mostWaiting = 100

/** The learners' articles: what they bring or wish for, made into something to hear and read. */
export const articles = new Hono<Env>()
  .use('/:version/learn/*', needsAccount)
  .on('POST', makers, async (c, next) => {
    const { account, articles } = c.var
    if ((await articles.shelves.countWaiting(account)) < mostWaiting) return next()
    const text = prefersChinese(c)
      ? '还有很多文章正在制作，请稍后再试。'
      : 'Many articles are still being made. Try again later.'
    return refuse(c, 429, text) // what is imported waits on the phone
  })
  .get('/v4/learn/article/info', async (c) => {
    const { account, articles } = c.var
    const { id = '' } = c.req.query()
    const article = id === anyArticle ? articles.shelves.suggest(account) : await articles.shelves.find(account, id)
    return article ? answer(c, await describe(c, article)) : refuse(c, 404, 'There is no such article.')
  })
  .get('/v4/learn/article/list', async (c) => {
    const { keyword = '', type, albumId, categoryId, sortOrder = 'desc' } = c.req.query()
    const { sortBy = albumId || categoryId ? 'order' : 'addTime' } = c.req.query()
    const { account } = c.var
    const words = keyword.trim().toLowerCase()
    const isOfType = ({ id, ownerId }: ListedArticle) => {
      const isOwn = ownerId === account.id
      return type === 'share' ? isOwn && shared?.has(id) : !type || isOwn === (type === 'create')
    }
    const isCalled = ({ title, titleZh }: ListedArticle) => `${title}\n${titleZh}`.toLowerCase().includes(words)
    /** Who searches for "umbrella" means the text about one first, and then those that mention it. */
    const isAbout = (article: ListedArticle) => !c.req.query('sortBy') && isCalled(article)
    const direction = sortOrder === 'asc' ? 1 : -1
    const group = albumId
      ? await findLibrary(c, albumId)
      : categoryId
        ? await c.var.groups.findOwn(account.id, categoryId)
        : null
    if (group === undefined) return refuse(c, 404, 'There is no such library or group.')
    const { shelves } = c.var.articles
    const all = await (group ? articlesOf(c, group) : shelves.list(account))
    const places = new Map(group?.articleIds.map((id, index) => [id, group.articleIds.length - index]))
    const key = ({ id, title, addedAt }: ListedArticle) =>
      sortBy === 'order' ? (places.get(id) ?? 0) : sortBy === 'title' ? title : addedAt
    c.var.articles.maker.prepareSoon(all.map(({ id }) => id))
    const shared = type === 'share' ? await sharesOf(c, 'article', all) : undefined
    const mentions = words ? await shelves.findMention(all, words) : undefined
    const found = all.filter(
      (article) => isOfType(article) && (!mentions || isCalled(article) || mentions.has(article.id)),
    )
    return answer(
      c,
      await listPage(
        c,
        found.toSorted((a, b) => Number(isAbout(b)) - Number(isAbout(a)) || (key(a) < key(b) ? -direction : direction)),
        places,
      ),
    )
  })
  .get('/v1/learn/article/stat', async (c) =>
    answer(c, { total: (await c.var.articles.shelves.list(c.var.account)).length }),
  )
  .post('/v3/learn/article/create', async (c) => {
    const wish = await readBody(c, textSchema)
    if (!wish) return unreadable(c)
    const { text, autoFormat, ...choice } = wish
    if (!text.trim()) return explain(c, 'There is no text.', '没有文字。')
    if (text.length > longestArticle) return tooLong(c)
    const isManualFormat = autoFormat === 'false'
    const content = isManualFormat ? text.trim() : joinWrappedLines(text.trim())
    return makeFromText(c, { content, isManualFormat, ...choice })
  })
  .post('/v1/learn/article/createByAI', async (c) => {
    const story = await readBody(c, storySchema)
    if (!story) return unreadable(c)
    const { voice, vocabularyLevel, ...wish } = story
    const title = wish.character || wish.theme || 'Story'
    const wished = { source: { kind: 'story', wish }, voice, vocabularyLevel } as const
    // Who leaves all to us may want several stories, one after the other.
    const isOwnIdea = Boolean(wish.character || wish.place || wish.twist)
    return make(c, { title, content: '', ...wished }, async () => (isOwnIdea ? findJustMade(c, wished) : undefined))
  })
  .post('/v3/learn/article/create-from-file', async (c) => {
    const { file, voice = '', vocabularyLevel = 'A2' } = await c.req.parseBody()
    if (!(file instanceof File)) return refuse(c, 400, 'The file is missing.')
    if (file.size > 50 * megabyte) return explain(c, 'The file is too large.', '文件太大了。')
    const text = await readText(c, new Uint8Array(await file.arrayBuffer()))
    if (!text) return explain(c, 'No text was found in this file.', '没能从这个文件里读出文字。')
    if (text.length > longestBook) return tooLong(c)
    if (!c.var.room.takeSpeech(text)) return refuseForToday(c) // one day it may all be spoken
    const fileName = file.name.slice(-255)
    const name = basename(fileName).replace(/\.\w+$/, '')
    const choice = { voice: String(voice), vocabularyLevel: String(vocabularyLevel) }
    const pieces = divideBook(text)
    if (pieces.some(({ length }) => length > longestArticle)) return tooLong(c) // hardly a space in it
    if (pieces.length === 1) return makeFromText(c, { content: text, isManualFormat: false, ...choice })
    const { account, articles, libraries } = c.var
    const wish = digest(JSON.stringify([file.name, text, choice]))
    const growth = await articles.shelves.inTurn(account, async () => {
      const own = await libraries.findAllOwn(account.id)
      // The answer may have got lost on its way.
      const known = own.find((library) => library.document?.digest === wish && isRecent(library))
      if (known?.document) return describeGrowth(known.id, known.document)
      const facts = { generationId: randomUUID(), name: fileName, digest: wish, pieceCount: pieces.length }
      const document = { ...facts, generatedCount: 0, ...choice }
      const library = await libraries.add(account.id, { name, description: null, coverImage: null, document })
      await libraries.addPieces(library, pieces)
      return describeGrowth(library.id, (await continueLibrary(c, library, batchSize)) ?? document)
    })
    articles.maker.wake()
    return answer(c, growth)
  })
  .post('/v1/learn/pdf-album/generate-next', async (c) => {
    const wish = await readBody(c, nextSchema)
    const { account, articles, libraries } = c.var
    const library = wish && (await libraries.findOwn(account.id, wish.albumId))
    if (!wish || !library?.document || library.document.generationId !== wish.generationId)
      return refuse(c, 404, 'There is no such library.')
    const limit = Math.min(10, Math.max(1, wish.limit))
    const grown = await articles.shelves.inTurn(account, () => continueLibrary(c, library, limit))
    articles.maker.wake()
    return answer(c, describeGrowth(library.id, grown ?? library.document))
  })
  .post('/v1/learn/article/createByUrl', async (c) => {
    const wish = await readBody(c, recordingSchema)
    if (!wish) return unreadable(c)
    const { url, subtitle, title, from, fromId, fromExtra, voice } = wish
    if (from === 'youtube-url' || from === 'bilibili-url') return makeFromFilm(c, url, voice)
    if (subtitle.length > longestSubtitles) return tooLong(c)
    const name = URL.canParse(url) ? basename(new URL(url).pathname) : ''
    const file = await c.var.uploads.find(name.replace(/\..*/, ''))
    if (!file || !(await c.var.uploads.own(c.var.account.id, file)))
      return refuse(c, 400, 'The file has to be uploaded first.')
    const source = { kind: 'recording', file, isFilm: films.test(file) } as const
    const facts = { source, subtitles: subtitle, from, fromId, fromExtra }
    return make(
      c,
      { title: title || name, content: '', voice: '', vocabularyLevel: null, ...facts },
      // The learner may have found subtitles for it.
      () => findImport(c, from, fromId, { source, subtitles: subtitle }),
    )
  })
  .post('/v3/learn/article/retry', async (c) => {
    const wish = await readBody(c, rebuildSchema)
    if (!wish) return unreadable(c)
    const { id, content, vocabularyLevel } = wish
    if (content && content.length > longestArticle) return tooLong(c)
    const { shelves, maker } = c.var.articles
    const article = await shelves.findOwn(c.var.account, id)
    if (!article) return refuse(c, 404, 'There is no such article.')
    if (article.status === 'PROCESSING' && content === null) return answer(c)
    // A title that the learner gave stays; one that came from the text follows it.
    const isOwnTitle = article.title !== makeTitle(article.content)
    const again = await shelves.makeAgain(article, {
      ...(content !== null && { content, ...(!isOwnTitle && { title: makeTitle(content) }) }),
      ...(vocabularyLevel !== null && { vocabularyLevel }),
    })
    if (!again && content === null) return answer(c)
    if (!again)
      return explain(c, 'The article is still being made. Try again in a moment.', '文章还在制作中，请稍后再试。')
    maker.wake()
    return answer(c)
  })
  .post('/v3/learn/article/delete', async (c) => {
    await c.var.articles.shelves.remove(c.var.account, c.req.query('id') ?? '')
    return answer(c)
  })
  .post('/v1/learn/article/title/update', async (c) => {
    const wish = await readBody(c, record({ id: string(), title: fewWords }))
    const article = wish ? await c.var.articles.shelves.findOwn(c.var.account, wish.id) : undefined
    if (!wish || !article) return refuse(c, 404, 'There is no such article.')
    await c.var.articles.shelves.change(article, { title: wish.title.trim(), titleZh: null })
    return answer(c)
  })
  .post('/v4/learn/article/play/complete', async (c) => {
    const played = await readBody(c, record({ id: string(), sessionId: string() }))
    const article = played ? await c.var.articles.shelves.find(c.var.account, played.id) : undefined
    if (!played || !article) return refuse(c, 404, 'There is no such article.')
    const { shelves } = c.var.articles
    const counted = await shelves.addPlay(c.var.account, article.id, played.sessionId)
    const plays = await shelves.countPlays(c.var.account, [article.id])
    return answer(c, { playCount: plays.get(article.id) ?? 0, counted })
  })

const tooLong = (c: Context) => explain(c, 'The text is too long.', '文字太长了。')

/** A learner taps again when the answer got lost on its way. */
async function findJustMade(c: Context<Env>, wished: Partial<StoredArticle>) {
  const recent = await c.var.articles.shelves.listOwn(c.var.account, new Date(Date.now() - repeatedMs))
  return recent.find((article) => article.status !== 'FAILED' && hasAll(article, wished))
}

const isRecent = ({ addedAt }: Library) => Date.now() - addedAt.getTime() < repeatedMs

interface WishedText extends Pick<StoredArticle, 'content' | 'voice' | 'vocabularyLevel'> {
  readonly isManualFormat: boolean
}

function makeFromText(c: Context<Env>, { isManualFormat, ...wish }: WishedText) {
  const wished = { ...wish, source: { kind: 'text', isManualFormat } } as const
  return make(c, { title: makeTitle(wish.content), ...wished }, () => findJustMade(c, wished))
}

/** The app asks again when it hasn't heard the answer. What couldn't be made then is tried once more. */
async function findImport(c: Context<Env>, from: string, fromId: string, news: Partial<StoredArticle> = {}) {
  const { shelves } = c.var.articles
  const known = await shelves.findImport(c.var.account, from, fromId)
  return known?.status === 'FAILED' ? ((await shelves.makeAgain(known, news)) ?? known) : known
}

/** Has an article made of a film, which stays where it is. */
async function makeFromFilm(c: Context<Env>, address: string, voice: string) {
  let film: Film | undefined
  try {
    film = await c.var.films.find(address)
  } catch (error) {
    console.warn('The site of a film does not answer:', error)
    return explain(c, 'The site of this film doesn’t answer. Try again later.', '视频网站没有响应，请稍后再试。')
  }
  if (!film)
    return explain(c, 'There is no film at this address that can be played here.', '这个链接没有可以播放的视频。')
  const { from, fromId, title, url, pictureUrl } = film
  const source = { kind: 'film', url, pictureUrl } as const
  return make(
    c,
    { title, content: '', source, voice, vocabularyLevel: null, from, fromId },
    () => findImport(c, from, fromId), // it may have subtitles by now
  )
}

/** @param findKnown whether it is there already. */
async function make(c: Context<Env>, order: ArticleOrder, findKnown: () => Promise<StoredArticle | undefined>) {
  const { account, articles } = c.var
  const article = await articles.shelves.inTurn(
    account,
    async () => (await findKnown()) ?? articles.shelves.add(account, order),
  )
  articles.maker.wake()
  return answer(c, await describe(c, article))
}

async function readText(c: Context<Env>, bytes: Uint8Array): Promise<string> {
  try {
    return (await c.var.language.readDocument(bytes)).trim()
  } catch (error) {
    console.warn('A document that can’t be read:', error)
    return ''
  }
}

/** The sounds and sentences of articles. Those of learners open for whoever sees the article, by an address of their own. */
export const articleFiles = new Hono<Env>().get('/articles/:id{[\\w-]+}/:name', async (c) => {
  const { id, name } = c.req.param()
  const { accounts, articles, uploads } = c.var
  const { files, keys, maker, shelves } = articles
  if (published.has(id)) {
    await maker.prepare(id)
    return (await files.send(c, id, name)) ?? c.notFound()
  }
  const reader = await accounts.find((await keys.readerOf(id, c.req.query('key') ?? '')) ?? '')
  const article = reader && (await shelves.find(reader, id))
  if (!article?.revision) return c.notFound() // what is left of one that was shared has none
  const { source } = article
  const file =
    source.kind === 'recording' && name.startsWith(recordingName)
      ? await sendStored(c, await uploads.open(source.file), harmless(source.file))
      : await files.send(c, id, name)
  return file ?? c.notFound()
})
