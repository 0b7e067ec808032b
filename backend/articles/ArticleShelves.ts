import type { Fragment } from 'postgres'
import type { ApiDatabase } from '../ApiDatabase'
import { type Account, isId } from '../accounts/Accounts'
import type { StoryWish } from '../language/story'
import type { Closed, Shares } from '../share/Shares'
import type { Uploads } from '../Uploads'
import type { ArticleJobs } from './ArticleJobs'
import { published } from './published'

/** What an article is made of. */
export type Source =
  | { readonly kind: 'text'; readonly isManualFormat: boolean }
  | { readonly kind: 'story'; readonly wish: StoryWish }
  | { readonly kind: 'recording'; readonly file: string; readonly isFilm: boolean }
  /** Of another site, which the article names by its `from` and `fromId`. */
  | { readonly kind: 'film'; readonly url: string; readonly pictureUrl: string | null }

/** Why an article couldn't be made. */
export type Failure = 'noEnglish' | 'noStory' | 'noListener' | 'noSubtitles' | 'nothingSaid' | 'serverBusy' | 'unknown'

/** An article as it was when it was read, without its texts. */
export interface ListedArticle {
  readonly id: string
  readonly ownerId: string
  readonly addedAt: Date
  readonly updatedAt: Date
  readonly status: 'PROCESSING' | 'DONE' | 'FAILED' | 'DELETED' | Closed
  readonly failure: Failure | null
  readonly title: string
  /** The Chinese title, where there is one. */
  readonly titleZh: string | null
  readonly vocabularyLevel: string | null
  readonly voice: string
  readonly source: Source
  readonly from: string | null
  readonly fromId: string | null
  readonly fromExtra: object | null
  /** The name of its file, for films of other sites. */
  readonly picture: string | null
  /** Counts up with each making: the files' names hold it. */
  readonly revision: number
  readonly duration: number | null
}

interface Texts {
  readonly content: string
  /** Those that came with a recording. */
  readonly subtitles: string
}

export interface StoredArticle extends ListedArticle, Texts {}

export type ArticleOrder = Pick<StoredArticle, 'title' | 'content' | 'vocabularyLevel' | 'voice' | 'source'> &
  Partial<StoredArticle>
type ArticleChange = Partial<Omit<StoredArticle, 'id' | 'ownerId' | 'addedAt' | 'updatedAt'>>

/** As many published ones does a new learner find. */
const giftCount = 6
const usualLevel = 'A2'

/** What is left of an article for those who kept it, after its owner has deleted it or stopped sharing it. */
const close = (article: ListedArticle, status: 'DELETED' | Closed): ListedArticle => ({
  ...article,
  ownerId: status === 'DELETED' ? '' : article.ownerId,
  status,
  revision: 0,
  source: { kind: 'text', isManualFormat: false },
})

const isClosed = (status: ListedArticle['status']) => !['PROCESSING', 'DONE', 'FAILED'].includes(status)

/** The learners' articles. Their sounds and sentences are files that go with them. */
export class ArticleShelves {
  constructor(
    private readonly db: ApiDatabase,
    private readonly jobs: Pick<ArticleJobs, 'add' | 'end'>,
    /** The learners' recordings. */
    private readonly uploads: Pick<Uploads, 'release'>,
    private readonly shares: Pick<Shares, 'whyClosed' | 'forgetItem'>,
  ) {}

  /**
   * For work that first looks whether an article is there and then adds it: two requests at once would both find nothing. It is
   * a transaction, and may ask nothing but the database.
   */
  inTransactionOf<Result>({ id }: Account, work: () => Promise<Result>): Promise<Result> {
    return this.db.transaction(async () => {
      await this.db.lock(`articles of ${id}`)
      return work()
    })
  }

  /** The titles of the stories that the learner of this one has had told. */
  async storiesOf({ ownerId, id }: ListedArticle): Promise<string[]> {
    const { sql } = this.db
    const own = await this.#list(sql`account_id = ${ownerId} and id <> ${id} and source ->> 'kind' = 'story'`)
    return own.map(({ title }) => title)
  }

  /** One that this learner may see: an own or published one, one that is shared, or what is left of one that was. */
  async find(account: Account, id: string): Promise<StoredArticle | undefined> {
    const [article] = await this.findAll(account, [id])
    return article && (await this.readTexts([article]))[0]
  }

  /** Those of these that this learner may see, in the same order. */
  async findAll(account: Account, ids: readonly string[]): Promise<ListedArticle[]> {
    const wanted = ids.filter((id) => isId(id) && !published.has(id))
    const found = wanted.length > 0 ? await this.#list(this.db.sql`id = any(${wanted})`, true) : []
    const seen = new Map((await this.#show(account, found)).map((article) => [article.id, article]))
    return ids.flatMap((id) => published.get(id) ?? seen.get(id) ?? [])
  }

  /** Whoever may see it. */
  async findAny(id: string): Promise<StoredArticle | undefined> {
    const [article] = await this.findAllOfAny([id])
    return article && (await this.readTexts([article]))[0]
  }

  async findAllOfAny(ids: readonly string[]): Promise<ListedArticle[]> {
    const wanted = ids.filter((id) => isId(id) && !published.has(id))
    const found = wanted.length > 0 ? await this.#list(this.db.sql`id = any(${wanted})`) : []
    const known = new Map(found.map((article) => [article.id, article]))
    return ids.flatMap((id) => published.get(id) ?? known.get(id) ?? [])
  }

  /** One that this learner may change. */
  async findOwn(account: Account, id: string): Promise<StoredArticle | undefined> {
    if (!isId(id)) return undefined
    const found = await this.#list(this.db.sql`id = ${id} and account_id = ${account.id}`)
    return (await this.readTexts(found))[0]
  }

  /** What the learner has brought from there. */
  async findImport({ id }: Account, from: string, fromId: string): Promise<StoredArticle | undefined> {
    const { sql } = this.db
    const found = await this.#list(sql`account_id = ${id} and "from" = ${from} and from_id = ${fromId}`)
    return (await this.readTexts(found.slice(0, 1)))[0]
  }

  /** The learner's own articles that were added after that. */
  async listOwn({ id }: Account, since: Date): Promise<StoredArticle[]> {
    return this.readTexts(await this.#list(this.db.sql`account_id = ${id} and added_at > ${since}`))
  }

  /** The learner's own articles and those that the learner keeps. */
  async list(account: Account): Promise<ListedArticle[]> {
    const favorites = await this.favoritesOf(account)
    const own = await this.#list(this.db.sql`account_id = ${account.id}`)
    const kept = await this.findAll(account, [...favorites.keys()])
    const others = kept.filter(({ ownerId }) => ownerId !== account.id)
    return [...own, ...others.map((article) => ({ ...article, addedAt: favorites.get(article.id) ?? article.addedAt }))]
  }

  async countWaiting({ id }: Account): Promise<number> {
    const { sql } = this.db
    const [found] = await sql<{ count: number }[]>`
      select count(*) from articles where account_id = ${id} and status = 'PROCESSING'`
    return found?.count ?? 0
  }

  async hasOwn({ id }: Account): Promise<boolean> {
    return (await this.db.sql`select from articles where account_id = ${id} limit 1`).length > 0
  }

  async readTexts<Article extends ListedArticle>(articles: readonly Article[]): Promise<(Article & Texts)[]> {
    const ids = articles.flatMap(({ id, status }) => (published.has(id) || isClosed(status) ? [] : id))
    const found =
      ids.length > 0
        ? await this.db.sql<
            ({ articleId: string } & Texts)[]
          >`select * from article_texts where article_id = any(${ids})`
        : []
    const texts = new Map(found.map((text) => [text.articleId, text]))
    return articles.map((article) => {
      const { content = '', subtitles = '' } = published.get(article.id) ?? texts.get(article.id) ?? {}
      return { ...article, content, subtitles }
    })
  }

  /** Those of these articles in whose text something occurs, written in small letters. */
  async findMention(articles: readonly ListedArticle[], words: string): Promise<ReadonlySet<string>> {
    const ids = articles.map(({ id }) => id)
    const found = await this.db.sql<{ articleId: string }[]>`
      select article_id from article_texts where article_id = any(${ids}) and strpos(lower(content), ${words}) > 0`
    const ofPublished = ids.filter((id) => published.get(id)?.content.toLowerCase().includes(words))
    return new Set([...found.map(({ articleId }) => articleId), ...ofPublished])
  }

  /** For a learner who wants to begin with anything. */
  suggest(account: Account): StoredArticle | undefined {
    return this.#publishedFor(account)[0]
  }

  /** Those of the learner's level. */
  #publishedFor({ vocabularyLevel }: Account): readonly StoredArticle[] {
    const ofLevel = (level: string | null) => [...published.values()].filter((one) => one.vocabularyLevel === level)
    const found = vocabularyLevel ? ofLevel(vocabularyLevel) : []
    return found.length > 0 ? found : ofLevel(usualLevel)
  }

  /** The ids of the articles that the learner keeps, and since when. A new learner finds some published ones there. */
  async favoritesOf(account: Account): Promise<ReadonlyMap<string, Date>> {
    const { sql } = this.db
    const known = await sql<{ articleId: string; keptAt: Date | null }[]>`
      select article_id, kept_at from kept_articles where account_id = ${account.id} order by kept_at desc`
    if (known.length > 0)
      return new Map(known.flatMap(({ articleId, keptAt }) => (keptAt ? [[articleId, keptAt]] : [])))
    const now = Date.now()
    const gifts = this.#publishedFor(account).slice(0, giftCount)
    const rows = gifts.map(({ id }, index) => ({
      accountId: account.id,
      articleId: id,
      keptAt: new Date(now - index),
    }))
    await sql`insert into kept_articles ${sql(rows)} on conflict do nothing`
    return new Map(rows.map(({ articleId, keptAt }) => [articleId, keptAt]))
  }

  /** It waits to be made. */
  async add(account: Account, { content, subtitles = '', ...facts }: ArticleOrder): Promise<StoredArticle> {
    await this.favoritesOf(account) // the gifts come before what a learner makes
    const time = new Date()
    const row = { addedAt: time, updatedAt: time, status: 'PROCESSING', accountId: account.id, ...facts }
    return this.db.transaction(async () => {
      const { sql } = this.db
      const [added] = await sql<[ListedArticle]>`
        insert into articles ${sql(row as object)} returning *, account_id as owner_id`
      await sql`insert into article_texts ${sql({ articleId: added.id, content, subtitles })}`
      await this.jobs.add(added.id)
      return { ...added, content, subtitles }
    })
  }

  /** Has it made anew, with these changes. Nothing while it is being made. */
  async makeAgain(article: ListedArticle, change: ArticleChange = {}): Promise<StoredArticle | undefined> {
    return this.db.transaction(async () => {
      const { sql } = this.db
      const begun = await sql`
        update articles set status = 'PROCESSING', failure = null
        where id = ${article.id} and status in ('DONE', 'FAILED') returning id`
      if (begun.length === 0) return undefined
      await this.jobs.add(article.id)
      return this.change(article, change)
    })
  }

  /** Nothing if somebody has deleted it meanwhile. */
  change({ id }: ListedArticle, { content, subtitles, ...facts }: ArticleChange): Promise<StoredArticle | undefined> {
    return this.db.transaction(async () => {
      const { sql } = this.db
      const [changed] = await sql<ListedArticle[]>`
        update articles set ${sql({ ...facts, updatedAt: new Date() } as object)}
        where id = ${id} and status <> 'DELETED' returning *, account_id as owner_id`
      if (!changed) return undefined
      const [texts] = await sql<[Texts]>`
        update article_texts set content = coalesce(${content ?? null}, content),
          subtitles = coalesce(${subtitles ?? null}, subtitles)
        where article_id = ${id} returning content, subtitles`
      return { ...changed, ...texts }
    })
  }

  /** It is made, or can't be. Nothing if it isn't this server's to make any more. */
  finish(article: ListedArticle, change: ArticleChange): Promise<StoredArticle | undefined> {
    return this.db.transaction(async () => {
      // Who deletes it at the same moment takes the article first, too: else both would wait for each other.
      await this.db.sql`select from articles where id = ${article.id} for update`
      const isOurs = await this.jobs.end(article.id)
      return isOurs ? this.change(article, { ...change, madeAt: new Date() } as object) : undefined
    })
  }

  /** Whether nobody has deleted it meanwhile. */
  async has({ id }: ListedArticle): Promise<boolean> {
    return (await this.#list(this.db.sql`id = ${id}`)).length > 0
  }

  /** False when this time was counted before: the app may not have heard the answer. */
  async addPlay({ id }: Account, articleId: string, sessionId: string): Promise<boolean> {
    const { sql } = this.db
    const added = await sql`
      insert into article_plays ${sql({ accountId: id, articleId, sessionId })} on conflict do nothing returning article_id`
    return added.length > 0
  }

  /** How often the learner has heard each of these to the end. */
  async countPlays({ id }: Account, articleIds: readonly string[]): Promise<ReadonlyMap<string, number>> {
    const counts = await this.db.sql<{ articleId: string; count: number }[]>`
      select article_id, count(*) from article_plays
      where account_id = ${id} and article_id = any(${articleIds as string[]}) group by article_id`
    return new Map(counts.map(({ articleId, count }) => [articleId, count]))
  }

  /** Those of somebody else come into the learner's list. */
  async keep(account: Account, articles: readonly ListedArticle[]) {
    const { sql } = this.db
    await this.favoritesOf(account)
    const time = new Date()
    const others = articles.filter(({ ownerId }) => ownerId !== account.id)
    const rows = others.map(({ id }) => ({ accountId: account.id, articleId: id, keptAt: time }))
    if (rows.length > 0)
      await sql`
        insert into kept_articles ${sql(rows)} on conflict (account_id, article_id)
        do update set kept_at = coalesce(kept_articles.kept_at, excluded.kept_at)`
  }

  /** It leaves the learner's list; an own one stays. */
  async unkeep(account: Account, id: string) {
    if (!isId(id)) return
    await this.favoritesOf(account)
    await this.db.sql`update kept_articles set kept_at = null where account_id = ${account.id} and article_id = ${id}`
  }

  /** An own article is gone for everybody, another one only for this learner. */
  async remove(account: Account, id: string) {
    await this.unkeep(account, id)
    const own = await this.findOwn(account, id)
    if (!own) return
    await this.shares.forgetItem(id)
    const { source } = own
    await this.db.transaction(async () => {
      const { sql } = this.db
      const [left] = await sql`
        update articles set status = 'DELETED', source = '{}', from_extra = null where id = ${id}
          and exists (select from kept_articles where article_id = ${id} and kept_at is not null) returning id`
      if (left)
        for (const table of ['article_texts', 'article_jobs', 'files'])
          await sql`delete from ${sql(table)} where article_id = ${id}`
      else await sql`delete from articles where id = ${id}`
      if (source.kind !== 'recording') return
      const others = await this.#list(sql`account_id = ${account.id} and source ->> 'file' = ${source.file}`)
      if (others.length === 0) await this.uploads.release(account.id, source.file)
    })
  }

  /** For one that was deleted while it was being made. */
  async removeFiles({ id }: ListedArticle) {
    await this.db.sql`delete from files where article_id = ${id}`
  }

  /** As this learner sees them. */
  async #show(account: Account, articles: readonly ListedArticle[]): Promise<ListedArticle[]> {
    const others = articles.filter(({ ownerId, status }) => ownerId !== account.id || status === 'DELETED')
    if (others.length === 0) return [...articles]
    const closed = await this.shares.whyClosed(
      account.id,
      others.map(({ id }) => id),
    )
    const favorites = await this.favoritesOf(account)
    return articles.flatMap((article) => {
      const why = article.status === 'DELETED' ? 'DELETED' : closed.get(article.id)
      if (!why) return article
      return favorites.has(article.id) ? close(article, why) : []
    })
  }

  #list(condition: Fragment, isDeletedToo = false): Promise<ListedArticle[]> {
    const { sql } = this.db
    return sql<ListedArticle[]>`
      select *, account_id as owner_id from articles
      where ${condition} ${isDeletedToo ? sql`` : sql`and status <> 'DELETED'`} order by added_at, id`
  }
}
