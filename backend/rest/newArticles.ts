/*
 * Takes in texts, story wishes, documents, uploaded recordings and film addresses, and orders
 * articles from them. Each way checks its input, then make or continueLibrary stores the articles
 * and the maker is woken to work on them later. As the app repeats a request whose answer got
 * lost, each way first looks for what the earlier request made, in the same transaction that would
 * add it. Documents too long for one article become a library that grows in batches, and each
 * batch changes its generationId.
 */
import { randomUUID } from 'node:crypto'
import { basename } from 'node:path'
import { type Context, Hono } from 'hono'
import { nullish, number, string } from 'valibot'
import { jsonObject, record } from '#/base/schema'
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
import type { ArticleOrder, StoredArticle } from '../articles/ArticleShelves'
import { describeArticle } from '../articles/describeArticles'
import { divideBook } from '../articles/divideBook'
import { makeTitle } from '../articles/titles'
import { digest } from '../digest'
import type { Film } from '../films/FilmSites'
import { hasAll } from '../hasAll'
import { joinWrappedLines } from '../language/joinWrappedLines'
import { toEnglishMarks } from '../language/toEnglishMarks'
import type { Library, LibraryDocument } from '../libraries/Shelf'
import { describeDocument } from './libraries'

const megabyte = 1024 * 1024
/** In characters, five times what the app takes. All others wait for the sound of a long one. */
const longestArticle = 100_000
/** Those of a day of talks. */
const longestSubtitles = 500_000
/** Five long novels. */
const longestBook = 5_000_000

/** Turns the next pieces of a long document into articles of its library. */
async function continueLibrary(c: Context<Env>, library: Library, document: LibraryDocument, limit = batchSize) {
  // Both callers run this inside a transaction of the account, so pieces taken, articles made and
  // the new count belong together.
  const { account, libraries, articles } = c.var
  const { generatedCount: start, pieceCount, voice, vocabularyLevel } = document
  const made: string[] = []
  for (const [index, content] of (await libraries.takePieces(library, limit)).entries()) {
    // Numbers go on from the earlier batches: with 3 of 10 made, the next title ends in (4/10).
    const title = `${library.name} (${start + index + 1}/${pieceCount})`
    const source = { kind: 'text', isManualFormat: false } as const
    // Added one after the other, so the articles are made in the order of the pieces.
    made.push((await articles.shelves.add(account, { title, content, vocabularyLevel, voice, source })).id)
  }
  await libraries.addArticles(library, made)
  // A new id for each batch is what lets generate-next tell a repeated request from one for more.
  const grown = { ...document, generationId: randomUUID(), generatedCount: start + made.length }
  await libraries.change(library, { document: grown })
  return describeGrowth(library.id, grown)
}

const describeGrowth = (albumId: string, document: LibraryDocument) => ({
  albumId,
  fileAlbumGeneration: describeDocument(document),
})

/**
 * Stands below continueLibrary, which is fine for a default value: it is read at the call, not at
 * the declaration.
 */
const batchSize = 3
const choiceSchema = { voice: nullish(string(), ''), vocabularyLevel: nullish(string(), 'A2') }
/**
 * autoFormat comes as text, and just the word false turns the joining of lines off.
 */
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
/**
 * Null means that the article keeps what it has.
 */
const rebuildSchema = record({
  id: string(),
  content: nullish(string(), null),
  vocabularyLevel: nullish(string(), null),
})
/**
 * generationId is that of the last batch the app has heard of.
 */
const nextSchema = record({ albumId: string(), generationId: string(), limit: nullish(number(), batchSize) })

/** So long after it was made, the same text again is meant to be the same article. */
const repeatedMs = 10 * 60 * 1000

const films = /\.(mp4|mov|avi|wmv|flv|mkv|webm)$/

/**
 * Covers the ways that begin with create and the next batch of a document. A retry isn't held
 * back, as it adds no article.
 */
const makers = ['/:version/learn/article/:way{create.*}', '/v1/learn/pdf-album/generate-next']
/** Of one account: far more than somebody brings at once, a series of podcasts, say. */
const mostWaiting = 100

/** What learners bring or wish for, made into something to hear and read. */
export const newArticles = new Hono<Env>()
  .use('/:version/learn/*', needsAccount)
  .on('POST', makers, async (c, next) => {
    const { account, articles } = c.var
    // With 99 waiting the request goes on, with 100 it is refused. This stands before the
    // handlers, so a refused request is neither read nor stored.
    if ((await articles.shelves.countWaiting(account)) < mostWaiting) return next()
    const text = prefersChinese(c)
      ? '还有很多文章正在制作，请稍后再试。'
      : 'Many articles are still being made. Try again later.'
    return refuse(c, 429, text) // what is imported waits on the phone
  })
  .post('/v3/learn/article/create', async (c) => {
    const wish = await readBody(c, textSchema)
    if (!wish) return unreadable(c)
    const { text: written, autoFormat, ...choice } = wish
    // Trimmed before the check, so that mere spaces count as no text.
    const text = toEnglishMarks(written.trim())
    if (!text) return explain(c, 'There is no text.', '没有文字。')
    if (text.length > longestArticle) return tooLong(c)
    const isManualFormat = autoFormat === 'false'
    // A learner who formats by hand keeps every line break; otherwise lines that were merely
    // wrapped are joined.
    const content = isManualFormat ? text : joinWrappedLines(text)
    return makeFromText(c, { content, isManualFormat, ...choice })
  })
  .post('/v1/learn/article/createByAI', async (c) => {
    const story = await readBody(c, storySchema)
    if (!story) return unreadable(c)
    const { voice, vocabularyLevel, ...wish } = story
    // The character gives the title, or else the theme; Story is left when both are empty.
    const title = wish.character || wish.theme || 'Story'
    // The same object is stored and later compared, so a repeated wish is found by exactly these
    // fields.
    const wished = { source: { kind: 'story', wish }, voice, vocabularyLevel } as const
    // Who leaves all to us may want several stories, one after the other.
    const isOwnIdea = Boolean(wish.character || wish.place || wish.twist)
    // A wish with a theme alone isn't compared with earlier ones and makes a new story each time.
    // The content is empty, as there is no text yet.
    return make(c, { title, content: '', ...wished }, async () => (isOwnIdea ? findJustMade(c, wished) : undefined))
  })
  .post('/v3/learn/article/create-from-file', async (c) => {
    const { file, voice = '', vocabularyLevel = 'A2' } = await c.req.parseBody()
    // A form field that isn't a file arrives as text, which this refuses too.
    if (!(file instanceof File)) return refuse(c, 400, 'The file is missing.')
    if (file.size > 50 * megabyte) return explain(c, 'The file is too large.', '文件太大了。')
    const text = await readText(c, new Uint8Array(await file.arrayBuffer()))
    // Empty for a document that can't be read as well as for one without text, since readText
    // catches the error.
    if (!text) return explain(c, 'No text was found in this file.', '没能从这个文件里读出文字。')
    if (text.length > longestBook) return tooLong(c)
    // The whole text is weighed now, although just the first pieces become articles in this
    // request.
    if (!c.var.room.takeSpeech(text)) return refuseForToday(c) // one day it may all be spoken
    // Cut from the front, so that a long name keeps its ending.
    const fileName = file.name.slice(-255)
    const name = basename(fileName).replace(/\.\w+$/, '')
    // Form fields may be files as well as text, so both are turned into text.
    const choice = { voice: String(voice), vocabularyLevel: String(vocabularyLevel) }
    const pieces = divideBook(text)
    if (pieces.some(({ length }) => length > longestArticle)) return tooLong(c) // hardly a space in it
    // What fits into one piece becomes an ordinary article, without a library around it.
    if (pieces.length === 1) return makeFromText(c, { content: text, isManualFormat: false, ...choice })
    const { account, articles, libraries } = c.var
    // Name, text and choice together make the wish: the same file with another voice gives another
    // digest and so a new library.
    const wish = digest(JSON.stringify([file.name, text, choice]))
    // Searching and adding share one transaction of the account, so that a repeated request finds
    // the library instead of adding a second.
    const growth = await articles.shelves.inTransactionOf(account, async () => {
      const own = await libraries.findAllOwn(account.id)
      // The answer may have got lost on its way.
      const known = own.find((library) => library.document?.digest === wish && isRecent(library))
      if (known?.document) return describeGrowth(known.id, known.document)
      const facts = { generationId: randomUUID(), name: fileName, digest: wish, pieceCount: pieces.length }
      // Starts at 0 and is raised by continueLibrary, which makes the first batch of up to 3 at
      // once, so the library isn't empty when the app gets it.
      const document = { ...facts, generatedCount: 0, ...choice }
      const library = await libraries.add(account.id, { name, description: null, coverImage: null, document })
      await libraries.addPieces(library, pieces)
      return continueLibrary(c, library, document)
    })
    // Woken after the transaction has ended, when the new articles are there for the maker to
    // find.
    articles.maker.wake()
    return answer(c, growth)
  })
  .post('/v1/learn/pdf-album/generate-next', async (c) => {
    const wish = await readBody(c, nextSchema)
    if (!wish) return unreadable(c)
    const { account, articles, libraries } = c.var
    // Between 1 and 10 pieces at a time: 0 becomes 1, 50 becomes 10.
    const limit = Math.min(10, Math.max(1, wish.limit))
    const growth = await articles.shelves.inTransactionOf(account, async () => {
      const library = await libraries.findOwn(account.id, wish.albumId)
      // Libraries made by hand have no document to go on with and are answered like unknown ones.
      if (!library?.document) return undefined
      // The next batch is there already: the answer got lost on its way, or another phone asked for it, too.
      if (library.document.generationId !== wish.generationId) return describeGrowth(library.id, library.document)
      return continueLibrary(c, library, library.document, limit)
    })
    if (!growth) return refuse(c, 404, 'There is no such library.')
    articles.maker.wake()
    return answer(c, growth)
  })
  .post('/v1/learn/article/createByUrl', async (c) => {
    const wish = await readBody(c, recordingSchema)
    if (!wish) return unreadable(c)
    const { url, subtitle, title, from, fromId, fromExtra, voice } = wish
    // Films are fetched by their address and need no upload, so they leave before the checks of
    // the file.
    if (from === 'youtube-url' || from === 'bilibili-url') return makeFromFilm(c, url, voice)
    if (subtitle.length > longestSubtitles) return tooLong(c)
    // A url that can't be parsed gives an empty name instead of an exception.
    const name = URL.canParse(url) ? basename(new URL(url).pathname) : ''
    // Uploads are looked up by the name up to its first dot: talk.en.mp3 becomes talk.
    const file = await c.var.uploads.find(name.replace(/\..*/, ''))
    // Found isn't enough: the upload has to belong to this account, or a learner could use a file
    // that somebody else sent.
    if (!file || !(await c.var.uploads.own(c.var.account.id, file)))
      return refuse(c, 400, 'The file has to be uploaded first.')
    const source = { kind: 'recording', file, isFilm: films.test(file) } as const
    const facts = { source, subtitles: subtitle, from, fromId, fromExtra }
    // A recording brings its own sound, so no voice is stored. Without a title the file's name
    // serves. If a failed import is tried again, it gets the source and subtitles of this request.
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
    const { id, vocabularyLevel } = wish
    const content = wish.content && toEnglishMarks(wish.content)
    if (content && content.length > longestArticle) return tooLong(c)
    const { shelves, maker } = c.var.articles
    const article = await shelves.findOwn(c.var.account, id)
    if (!article) return refuse(c, 404, 'There is no such article.')
    // It is being made already and there is no new text, so there is nothing to order.
    if (article.status === 'PROCESSING' && content === null) return answer(c)
    // A title that the learner gave stays; one that came from the text follows it.
    const isOwnTitle = article.title !== makeTitle(article.content)
    // Just the fields that were sent are passed on. An own title is left out, so that it stays.
    const again = await shelves.makeAgain(article, {
      ...(content !== null && { content, ...(!isOwnTitle && { title: makeTitle(content) }) }),
      ...(vocabularyLevel !== null && { vocabularyLevel }),
    })
    // Nothing was started again. Without a new text nothing of the learner's is lost, so the
    // answer is plain; with one they have to hear that it wasn't taken, which the next lines do.
    if (!again && content === null) return answer(c)
    if (!again)
      return explain(c, 'The article is still being made. Try again in a moment.', '文章还在制作中，请稍后再试。')
    maker.wake()
    return answer(c)
  })

const tooLong = (c: Context) => explain(c, 'The text is too long.', '文字太长了。')

/** A learner taps again when the answer got lost on its way. */
async function findJustMade(c: Context<Env>, wished: Partial<StoredArticle>) {
  const recent = await c.var.articles.shelves.listOwn(c.var.account, new Date(Date.now() - repeatedMs))
  // Failed ones are passed over, so that the same wish can be made anew. The title isn't part of
  // what is compared.
  return recent.find((article) => article.status !== 'FAILED' && hasAll(article, wished))
}

const isRecent = ({ addedAt }: Library) => Date.now() - addedAt.getTime() < repeatedMs

/**
 * What the learner chose for a text. isManualFormat isn't a field of the article itself but goes
 * into its source.
 */
interface WishedText extends Pick<StoredArticle, 'content' | 'voice' | 'vocabularyLevel'> {
  readonly isManualFormat: boolean
}

function makeFromText(c: Context<Env>, { isManualFormat, ...wish }: WishedText) {
  // Holds all that makes two requests the same, including the formatting. The title is left out,
  // as it follows from the content.
  const wished = { ...wish, source: { kind: 'text', isManualFormat } } as const
  return make(c, { title: makeTitle(wish.content), ...wished }, () => findJustMade(c, wished))
}

/** The app asks again when it hasn't heard the answer. What couldn't be made then is tried once more. */
async function findImport(c: Context<Env>, from: string, fromId: string, news: Partial<StoredArticle> = {}) {
  const { shelves } = c.var.articles
  const known = await shelves.findImport(c.var.account, from, fromId)
  // A failed import is started again with the news. Should that yield nothing, the failed one is
  // returned as it is, so no second article is added for the same import. Undefined means that it
  // isn't known yet.
  return known?.status === 'FAILED' ? ((await shelves.makeAgain(known, news)) ?? known) : known
}

/** Has an article made of a film, which stays where it is. */
async function makeFromFilm(c: Context<Env>, address: string, voice: string) {
  // Declared outside, since the two failures get different answers: an exception means that the
  // site didn't respond, undefined that there is nothing to play.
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
  // The address and the picture are stored, not the film. Its title, from and fromId come from the
  // site and not from the request.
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
  // Looking and adding happen in one transaction, so that the same request sent twice ends in one
  // article. findKnown has to run in here, not before.
  const article = await articles.shelves.inTransactionOf(
    account,
    async () => (await findKnown()) ?? articles.shelves.add(account, order),
  )
  // Also woken for a known article, which findImport may just have started again.
  articles.maker.wake()
  return answer(c, await describeArticle(c, article))
}

async function readText(c: Context<Env>, bytes: Uint8Array): Promise<string> {
  try {
    return toEnglishMarks((await c.var.language.readDocument(bytes)).trim())
  } catch (error) {
    console.warn('A document that can’t be read:', error)
    // The caller takes an empty text to mean that nothing could be read and tells the learner so.
    return ''
  }
}
