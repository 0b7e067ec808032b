/*
 * Serves the learner's own libraries and the published ones, and draws the covers of the latter.
 * Every handler that returns libraries goes through describeAll, which gathers places, counts and
 * shares for the whole list before it describes each one. Changes to a library or its articles
 * begin with findOwn, whereas looking at one or collecting it uses findLibrary, which reaches
 * further. Collected libraries are held by c.var.libraries beside the own ones, so its remove
 * serves for both deleting and giving up a collected one.
 */
import { type Context, Hono } from 'hono'
import { nullish, string } from 'valibot'
import { list, record } from '#/base/schema'
import { examGoal } from '#/model/profile/learningGoals'
import { answer, type Env, fewWords, needsAccount, readBody, refuse, unreadable } from '../answers'
import {
  addArticles,
  articlesOf,
  countArticles,
  findLibrary,
  listLibraries,
  removeArticles,
  textsOf,
} from '../libraries/contents'
import { drawCover } from '../libraries/drawCover'
import { type PublishedLibrary, publishedLibraries } from '../libraries/published'
import type { Library, LibraryDocument } from '../libraries/Shelf'
import { authorOf } from '../share/authorOf'
import { sharesOf } from '../share/shareOf'
import { uploadOf } from '../share/uploadOf'

const usualPageSize = 20
const recommendedCount = 8

/**
 * Progress of a document that is turned into articles piece by piece. With 3 of 10 pieces made it
 * is PAUSED, nextIndex is 3, counted from zero, and more can be generated; with 10 of 10 it is
 * DONE. The routes that make articles answer with the same shape.
 */
export function describeDocument({ generationId, generatedCount, pieceCount, name }: LibraryDocument) {
  const isDone = generatedCount >= pieceCount
  return {
    generationId,
    status: isDone ? 'DONE' : 'PAUSED',
    totalSegments: pieceCount,
    generatedCount,
    nextIndex: generatedCount,
    canGenerateNext: !isDone,
    sourceName: name,
  }
}

async function describeAll(c: Context<Env>, libraries: readonly Library[]) {
  const { account, origin } = c.var
  // Places, counts and shares are each fetched once for the whole list, not once per library.
  const places = await c.var.libraries.list(account.id)
  const counts = await countArticles(c, libraries)
  const shares = await sharesOf(c, 'album', libraries)
  return Promise.all(
    libraries.map(async (library) => {
      const { id, coverImage, addedAt, updatedAt, document } = library
      // The owner gets the cover as it is stored. For anybody else it goes through uploadOf, and
      // becomes null if that yields nothing.
      const cover = library.ownerId === account.id ? coverImage : (uploadOf(c, coverImage) ?? null)
      // A published library shows its drawn cover, whatever is stored for it. Of three places the
      // first gets the order 3 and the last 1; a library that isn't in the learner's list gets 0,
      // below all that are.
      return {
        id,
        ...textsOf(c, library),
        coverImage: publishedLibraries.has(id) ? `${origin}/assets-host/libraries/${id}.svg` : cover,
        author: await authorOf(c, library),
        shareInfo: shares.get(id) ?? null,
        articleCount: counts.get(id) ?? 0,
        addTime: addedAt.toISOString(),
        updateTime: updatedAt.toISOString(),
        status: library.isClosed ? 'DELETED' : 'NORMAL',
        order: places.includes(id) ? places.length - places.indexOf(id) : 0,
        fileAlbumGeneration: document && describeDocument(document),
      }
    }),
  )
}

const describe = async (c: Context<Env>, library: Library) => (await describeAll(c, [library]))[0]

const findOwn = (c: Context<Env>, id: string | undefined) => c.var.libraries.findOwn(c.var.account.id, id ?? '')

const lost = (c: Context) => refuse(c, 404, 'There is no such library.')

/**
 * Shared by create and update. A description or cover that isn't sent becomes null, which update
 * takes to mean unchanged.
 */
const texts = { name: fewWords, description: nullish(fewWords, null), coverImage: nullish(fewWords, null) }
const oneSchema = record({ albumId: string(), articleId: string() })
const severalSchema = record({ albumId: string(), articleIds: list(string()) })

/** First those in which the learner understands most. */
async function recommend(c: Context<Env>): Promise<PublishedLibrary[]> {
  // Learners without a level yet are treated as A2.
  const level = c.var.account.vocabularyLevel ?? 'A2'
  // The part of the articles at exactly the learner's level: 6 of 10 give 0.6. Easier ones don't
  // count either.
  const share = async (library: Library) => {
    const articles = await articlesOf(c, library)
    return articles.filter(({ vocabularyLevel }) => vocabularyLevel === level).length / articles.length
  }
  // The wrong purpose costs nine tenths: a library with 0.5 that suits the goal keeps 0.5, while
  // one with 1 that doesn't falls to 0.1. So a suitable one can still come later if less than a
  // tenth of it is at the level.
  const hasExam = c.var.account.learningGoal === examGoal
  /** Whoever learns for an exam finds what is made for that first, if it isn't too hard, and all others last. */
  const fit = async (library: PublishedLibrary) =>
    [library, (await share(library)) * (library.isForExam === hasExam ? 1 : 0.1)] as const
  // All values are worked out beforehand, since a sort can't wait for a promise. Libraries with
  // equal values keep the order of publishedLibraries.
  const fits = new Map(await Promise.all([...publishedLibraries.values()].map(fit)))
  return [...fits.keys()].toSorted((one, other) => (fits.get(other) ?? 0) - (fits.get(one) ?? 0))
}

/** Libraries: the learners' own, and the plaza of the published ones, which anybody may collect. */
export const libraries = new Hono<Env>()
  .use('/:version/learn/*', needsAccount)
  .get('/v1/learn/album/list', async (c) => {
    const found = await listLibraries(c)
    return answer(c, {
      records: await describeAll(c, found),
      page: { isHaveNext: false },
    })
  })
  .get('/v1/learn/album/recommended', async (c) => {
    const found = (await recommend(c)).slice(0, recommendedCount)
    return answer(c, {
      records: await describeAll(c, found),
      page: { isHaveNext: false },
    })
  })
  .get('/v1/learn/album/featured', async (c) => {
    const { keyword = '', lastListId, pageSize } = c.req.query()
    // Without a keyword this is empty, and since every text includes the empty one, all libraries
    // are found.
    const words = keyword.trim().toLowerCase()
    // The line breaks between the fields keep a keyword from matching across the end of one and
    // the start of the next.
    const found = [...publishedLibraries.values()].filter(({ name, nameZh, description, descriptionZh }) =>
      `${name}\n${nameZh}\n${description}\n${descriptionZh}`.toLowerCase().includes(words),
    )
    // The page starts after the last library that the app has: index 19 gives 20. An id that is
    // missing or not among those found gives -1 and so 0, the first page.
    const start = found.findIndex(({ id }) => id === lastListId) + 1
    // A size that is missing, zero or not a number falls back to 20.
    const end = start + (Number(pageSize) || usualPageSize)
    return answer(c, {
      records: await describeAll(c, found.slice(start, end)),
      page: { isHaveNext: end < found.length },
      totalCount: found.length,
    })
  })
  .get('/v1/learn/album/info', async (c) => {
    const library = await findLibrary(c, c.req.query('id') ?? '')
    return library ? answer(c, await describe(c, library)) : lost(c)
  })
  .post('/v1/learn/album/create', async (c) => {
    const wish = await readBody(c, record(texts))
    if (!wish?.name.trim()) return unreadable(c)
    // Libraries made by hand have no document, so they show no progress.
    const added = await c.var.libraries.add(c.var.account.id, { ...wish, document: null })
    return answer(c, await describe(c, added))
  })
  .post('/v1/learn/album/update', async (c) => {
    const wish = await readBody(c, record({ id: string(), ...texts }))
    const library = await findOwn(c, wish?.id)
    // Trimming serves the check alone; the name is stored as it was sent.
    if (!wish?.name.trim() || !library) return lost(c)
    const { name, description, coverImage } = wish
    // Fields that are null are left out of the change, so that what is stored before stays.
    await c.var.libraries.change(library, {
      name,
      ...(description !== null && { description }),
      ...(coverImage !== null && { coverImage }),
    })
    return answer(c)
  })
  .get('/v1/learn/album/delete', async (c) => {
    const own = await findOwn(c, c.req.query('id'))
    // Shares belong to the owner's library, so they are forgotten just for an own one, and before
    // it is gone. A collected one keeps its shares and merely leaves the learner's list below.
    if (own) await c.var.shares.forgetItem(own.id)
    await c.var.libraries.remove(c.var.account.id, c.req.query('id') ?? '')
    return answer(c)
  })
  .post('/v1/learn/album/order', async (c) => {
    const wish = await readBody(c, record({ ids: list(string()) }))
    if (!wish) return unreadable(c)
    await c.var.libraries.order(c.var.account.id, wish.ids)
    return answer(c)
  })
  .post('/v1/learn/album/favorite', async (c) => {
    // The favourite routes read a form, unlike the others here. String turns a missing field into
    // the word undefined, which is then looked up like any id.
    const { albumId } = await c.req.parseBody()
    const library = await findLibrary(c, String(albumId))
    if (!library) return lost(c)
    await c.var.libraries.collect(c.var.account.id, library.id)
    return answer(c)
  })
  .post('/v1/learn/album/favorite/delete', async (c) => {
    const { albumId } = await c.req.parseBody()
    // An own one would be deleted with it.
    if (await findOwn(c, String(albumId))) return refuse(c, 400, 'This library is your own.')
    await c.var.libraries.remove(c.var.account.id, String(albumId))
    return answer(c)
  })
  .post('/v1/learn/album/articles/:change{add|delete}', async (c) => {
    const wish = await readBody(c, oneSchema)
    // One article is handled as a list of one, so both versions of the route share changeArticles.
    return wish ? changeArticles(c, wish.albumId, [wish.articleId]) : unreadable(c)
  })
  .post('/v2/learn/album/articles/:change{add|delete}', async (c) => {
    const wish = await readBody(c, severalSchema)
    return wish ? changeArticles(c, wish.albumId, wish.articleIds) : unreadable(c)
  })
  .post('/v1/learn/album/article/order', async (c) => {
    const wish = await readBody(c, severalSchema)
    const library = await findOwn(c, wish?.albumId)
    if (!wish || !library) return lost(c)
    await c.var.libraries.arrange(library, wish.articleIds)
    return answer(c)
  })

async function changeArticles(c: Context<Env>, albumId: string, ids: readonly string[]) {
  // A collected library isn't the learner's own, so its articles can't be changed and the answer
  // is lost.
  const library = await findOwn(c, albumId)
  if (!library) return lost(c)
  // The route pattern admits add and delete alone, so whatever isn't add is delete.
  const isAdded = c.req.param('change') === 'add'
  return answer(
    c,
    isAdded ? await addArticles(c, c.var.libraries, library, ids) : await removeArticles(c.var.libraries, library, ids),
  )
}

/** The covers of the published ones. */
export const libraryCovers = new Hono<Env>().get('/libraries/:name{[\\w-]+\\.svg}', (c) => {
  // The pattern guarantees the ending, which is cut off to get the id: travel.svg becomes travel.
  const library = publishedLibraries.get(c.req.param('name').slice(0, -'.svg'.length))
  if (!library) return c.notFound()
  // Clients may keep a cover for 86400 seconds, a day, so a changed drawing can take that long to
  // show.
  return c.body(drawCover(library.cover), 200, { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=86400' })
})
