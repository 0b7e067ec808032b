/*
 * Runs the shelves, the job queue and the accounts together against a test database and judges
 * them by what they hand back and what stays in the tables. The first test fills two accounts,
 * joins them and then removes the one that is left. The second lets two queues, each acting as a
 * server of its own, take jobs from the same tables.
 */
import { expect, test } from 'vitest'
import type { ApiDatabase } from '../ApiDatabase'
import { Accounts } from '../accounts/Accounts'
import { workFor } from '../asking'
import { Shares } from '../share/Shares'
import { openTestDatabase } from '../testing'
import { ArticleJobs } from './ArticleJobs'
import { ArticleShelves } from './ArticleShelves'

/**
 * An empty release is enough here, as the shelves call it for recordings alone and these articles
 * are texts. A test hands in its own jobs when it takes from the queue that the shelves end jobs
 * in.
 */
const openShelves = (db: ApiDatabase, jobs = new ArticleJobs(db)) =>
  new ArticleShelves(db, jobs, { async release() {} }, new Shares(db))
const order = (content: string) =>
  ({ title: '', content, voice: '', vocabularyLevel: null, source: { kind: 'text', isManualFormat: false } }) as const

test('an account that joins another one brings its articles along, those it keeps and what it has heard', async () => {
  const db = await openTestDatabase()
  const shelves = openShelves(db)
  const accounts = new Accounts(db)
  const [phone, named] = [await accounts.ofDevice('phone'), await accounts.ofDevice('tablet')]
  const ofPhone = await shelves.add(phone, order('One.'))
  const ofNamed = await shelves.add(named, order('Two.'))
  const [gift = ''] = (await shelves.favoritesOf(phone)).keys()
  // This empties kept_at but leaves the row, so the account still knows that it once had this
  // gift.
  await shelves.unkeep(phone, gift)
  await shelves.addPlay(phone, gift, 'first')
  await shelves.addPlay(named, gift, 'first')
  await shelves.addPlay(named, gift, 'second')
  await accounts.moveInto(named, phone)
  const titles = (await shelves.readTexts(await shelves.list(phone))).map(({ id }) => id)
  expect(titles.slice(0, 2)).toEqual([ofPhone.id, ofNamed.id])
  expect(titles).toHaveLength(7) // five of the six gifts: what has left the list doesn't come again
  // Three plays went in, but both accounts have a 'first' for this article, which counts once
  // after the move.
  expect((await shelves.countPlays(phone, [gift])).get(gift)).toBe(2)

  await accounts.remove(phone)
  for (const table of ['articles', 'article_texts', 'article_jobs', 'kept_articles', 'article_plays'])
    expect(await db.sql`select from ${db.sql(table)}`).toHaveLength(0)
})

test('each learner gets a turn, and what a server leaves behind is another one’s', async () => {
  const db = await openTestDatabase()
  const [one, other] = [new ArticleJobs(db), new ArticleJobs(db)]
  const shelves = openShelves(db, one)
  const accounts = new Accounts(db)
  const [reader, newcomer] = [await accounts.ofDevice('reader'), await accounts.ofDevice('newcomer')]
  const book = []
  for (const text of ['1', '2', '3']) book.push(await shelves.add(reader, order(text)))
  const asker = { network: '1.2.3.4', account: newcomer.id, isNamed: true }
  const story = await workFor(asker, () => shelves.add(newcomer, order('A story.')))

  expect(await one.take()).toMatchObject({ articleId: book[0]?.id, tries: 1 })
  expect(await one.take(['1.2.3.4', ''])).toBeUndefined()
  // The story was added last, yet it comes before the reader's second text, since the reader
  // already has one in the making.
  expect(await other.take()).toEqual({ articleId: story.id, asker, tries: 1 })
  expect(await other.take()).toMatchObject({ articleId: book[1]?.id })
  expect(await one.take()).toBeUndefined() // two of the same learner's are enough at once

  // With its lease over, the story can be taken again as try 2, and the queue that had it before
  // may no longer end it.
  await db.sql`update article_jobs set leased_until = now() where article_id = ${story.id}`
  expect(await one.take()).toMatchObject({ articleId: story.id, tries: 2 })
  expect(await other.end(story.id)).toBe(false)
  expect(await shelves.finish(story, { status: 'DONE' })).toMatchObject({ status: 'DONE' })

  await other.giveBack()
  // Still try 1: a job that is given back doesn't use up a try.
  expect(await one.take()).toMatchObject({ articleId: book[1]?.id, tries: 1 })
})
