/*
 * Checks what article requests send and what becomes of their answers. Each test calls setUp,
 * which puts creation, repository and groups on one fake server that gives the same result to each
 * request. What was sent is read back with last(), and what was stored or announced is collected
 * in arrays. The last two tables need no server: they check the wording for batch results and the
 * share of finished study days.
 */
import { expect, test } from 'vitest'
import { Questions } from '#/base/timing/Questions'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import type { Sprintf } from '#/i18n/AppLocalizations'
import { fillPlaceholders } from '#/i18n/sprintf'
import { ArticleCreation } from './ArticleCreation'
import { ArticleGroups } from './ArticleGroups'
import { ArticleRepository } from './ArticleRepository'
import { BatchResult } from './BatchResult'
import { StudyProgress } from './StudyProgress'
import { makeArticle } from './testing'

const sprintf: Sprintf = (key, ...values) => fillPlaceholders(key, values)
const article = makeArticle({ id: 'a' })
const settings = { englishLevel: 'B1', isManualFormat: false, voice: 'Emily' } as const

const dictionary = { pronunciationMode: 'male' }

/**
 * The result is what the server answers to whatever is asked, and choice overrides single
 * settings, such as isManualFormat.
 */
function setUp(result: unknown = article, choice = {}) {
  const http = new FakeHttp((): ResultData => ({ code: 200, result }))
  // An upload goes through ask with its path and schema alone. The file and its fields are dropped
  // here, so last() can't show them.
  const uploadFile = (path: string, schema: never) => http.ask(path, schema)
  // The learner is one object shared with the creation under test, so a test can replace its state
  // while a request is still under way.
  const learner = { state: { id: 'ann', supabaseUserId: 'ann', owner: 'ann' } }
  const merged: unknown[] = []
  const store = {
    get: () => undefined,
    merge: (articles: readonly unknown[]) => void merged.push(...articles),
    questions: new Questions(),
  }
  // The path and the payload of the latest request. The payload is the JSON if there is one, else
  // the form, else the query parameters; before the first request both are undefined.
  const last = () => {
    const { path, options } = http.requests.at(-1) ?? {}
    return [path, options?.json ?? options?.form ?? options?.params]
  }
  return {
    last,
    learner,
    merged,
    creation: new ArticleCreation(
      Object.assign(http, { uploadFile }) as never,
      store,
      { ...settings, ...choice },
      dictionary,
      learner,
    ),
    repository: new ArticleRepository(http, store, dictionary),
    groups: new ArticleGroups(http),
  }
}

test('an article is made in the chosen voice and level; only text laid out by hand says so', async () => {
  const { creation, last, merged } = setUp()
  const told: unknown[] = []
  creation.onCreated((article) => told.push(article))
  await creation.createArticle('Hi.')
  // Compares the whole payload, so an autoFormat with a value would fail here. The manual case
  // below expects exactly that field.
  expect(last()[1]).toEqual({ text: 'Hi.', voice: 'Emily', vocabularyLevel: 'B1' })
  const wish = { character: 'a cat', place: '', theme: '', twist: '', other: '', length: '150' }
  await creation.createArticleByAI(wish)
  expect(last()[1]).toMatchObject({ character: 'a cat', other: 'Make it interesting and engaging.', voice: 'Emily' })
  // Two articles were made, so both the store and the listener must have got the article twice.
  expect([merged, told]).toEqual([
    [article, article],
    [article, article],
  ])
  const manual = setUp(article, { isManualFormat: true })
  await manual.creation.createArticle('Hi.')
  // The flag travels as the text 'false', not as a boolean.
  expect(manual.last()[1]).toMatchObject({ autoFormat: 'false' })
})

test('an article that is ready after a sign-out is not shown to the next learner of the phone', async () => {
  const { creation, learner, merged } = setUp()
  // The listener writes into the same array as the store, so one empty array at the end proves
  // that neither was given the article.
  creation.onCreated((article) => merged.push(article))
  // Both requests are started but not awaited. The learner changes from ann to ben in between, and
  // only then are the answers waited for.
  const answers = [creation.createArticle('Hi.'), creation.createArticleFromFile(new File([], 'a.pdf'))]
  learner.state = { id: 'ben', supabaseUserId: 'ben', owner: 'ben' }
  await Promise.all(answers)
  expect(merged).toEqual([])
})

/**
 * The total is text and the count a number, and both must be understood. With 3 of 12 segments
 * made, the next index is 3; with 12 of 12 there is no next one and the generation is done. A
 * status of DONE stops it even at 3 of 12. The progress may lie in fileAlbumGeneration or directly
 * in the result.
 */
const generation = { generationId: 'g', totalSegments: '12', generatedCount: 3 }

test.each([
  [
    { albumId: 'l', fileAlbumGeneration: generation },
    { canGenerateNext: true, nextIndex: 3, isDone: false },
  ],
  [
    { albumId: 'l', ...generation, generatedCount: 12 },
    { canGenerateNext: false, nextIndex: 12, isDone: true },
  ],
  [{ albumId: 'l', fileAlbumGeneration: { ...generation, status: 'DONE' } }, { canGenerateNext: false }],
])('a document that became the library %j can go on or not', async (result, expected) => {
  const answer = await setUp(result).creation.createArticleFromFile(new File([], 'a.pdf'))
  expect(answer).toMatchObject({ ok: true, value: { albumId: 'l', generation: expected } })
})

test('a document that became one article is that article', async () => {
  const answer = await setUp({ ...article, albumId: '' }).creation.createArticleFromFile(new File([], 'a.pdf'))
  expect(answer).toEqual({ ok: true, value: { article } })
})

test('the server is asked only for what is wanted', async () => {
  const { repository, groups, last } = setUp({ records: [] })
  await repository.getArticles({ keyword: '' })
  expect(last()[1]).toEqual({ source: 'all' })
  await repository.rebuildArticle('a', { isForce: true })
  expect(last()[1]).toEqual({ id: 'a', force: 'true' })
  await groups.addToArticleList('a')
  expect(last()).toEqual(['/v1/learn/article/favorite', { articleId: 'a' }])
  await groups.removeFromArticleList('a')
  // The category is sent as an explicit null when an article leaves the list, while adding it
  // sends no category at all.
  expect(last()[1]).toEqual({ articleId: 'a', categoryId: null })
})

test('what a search finds stays in the order of the server, which puts first what is about it', async () => {
  // The second record has the later addTime, so sorting by time would turn the two around. That
  // tells the order of the server from the order of the app.
  const records = [makeArticle({ id: 'about', addTime: '1' }), makeArticle({ id: 'mentions', addTime: '2' })]
  const ids = async (keyword: string) => {
    const answer = await setUp({ records }).repository.getArticles({ keyword })
    // A failed answer makes this false instead of a list, so the comparison fails rather than
    // passing unnoticed.
    return answer.ok && answer.value.articles.map(({ id }) => id)
  }
  expect(await ids('umbrella')).toEqual(['about', 'mentions'])
  expect(await ids('')).toEqual(['mentions', 'about'])
})

test('the articles of a group come by their places, then the latest first', async () => {
  // The higher place comes first, so the two with order 5 stand before the one with 3. Between
  // those two the later updateTime decides: '2' before '1', which gives 3, 2, 1.
  const records = [
    makeArticle({ id: '1', order: 3 }),
    makeArticle({ id: '2', order: 5, updateTime: '1' }),
    makeArticle({ id: '3', order: 5, updateTime: '2' }),
  ]
  const answer = await setUp({ records }).repository.getArticles({ source: 'playlist', categoryId: 'g' })
  expect(answer.ok && answer.value.articles.map(({ id }) => id)).toEqual(['3', '2', '1'])
})

// Adding and removing are worded differently only when nothing failed. With no success, or with a
// mixture, both give the same message.
test.each([
  [3, 0, 'Added 3 articles', 'Removed 3 articles'],
  [0, 2, 'Operation failed', 'Operation failed'],
  [2, 1, 'Success: 2, Failed: 1', 'Success: 2, Failed: 1'],
])('tells what became of %i and %i articles', (success, failed, added, removed) => {
  const result = { success, failed, total: success + failed }
  expect(BatchResult.getToastMessage(result, sprintf)).toBe(added)
  expect(BatchResult.getToastMessage(result, sprintf, { isDelete: true })).toBe(removed)
})

// The share is cut to two digits, not rounded: 3 / 7 is 0.428…, which gives 0.42. The pair 29 and
// 50 guards against floating point: 0.58 * 100 is slightly less than 58, and plain cutting would
// give 0.57. With 0 days in total the result is 0 instead of a division by zero.
test.each([
  [3, 7, 0.42],
  [7, 7, 1],
  [29, 50, 0.58],
  [1, 0, 0],
])('%i of %i days are %s of the way', (finishedDays, totalDays, expected) => {
  expect(StudyProgress.getProgressPercent({ ...StudyProgress.start, finishedDays, totalDays })).toBe(expected)
})
