import type { ApiDatabase } from '../ApiDatabase'
import { type Asker, whoAsks } from '../asking'
import { Lease } from '../Lease'

export interface ArticleJob {
  readonly articleId: string
  readonly asker: Asker
  /** How often it was begun, this time included. */
  readonly tries: number
}

/** How many articles of one learner are made at once: a film that doesn't come mustn't hold up the next text. */
const mostOfOne = 2

/** The articles that are to be made, each by one server at a time. */
export class ArticleJobs {
  readonly #lease: Lease

  constructor(private readonly db: ApiDatabase) {
    this.#lease = new Lease(db, 20)
  }

  async add(articleId: string) {
    const { network, isNamed } = whoAsks()
    await this.db.sql`
      insert into article_jobs ${this.db.sql({ articleId, network, isNamed })} on conflict do nothing`
  }

  /** The next one, of the learner for whom least was made in the last hour, but none of these networks. */
  async take(busyNetworks: readonly string[] = []): Promise<ArticleJob | undefined> {
    const { isFree, begin } = this.#lease
    const [job] = await this.db.sql<{ articleId: string; network: string; isNamed: boolean; tries: number }[]>`
      with made as (
        select account_id, count(*) from articles where made_at > now() - interval '1 hour' group by account_id
      ), at_work as (
        select account_id, count(*) from article_jobs join articles on id = article_id
        where not ${isFree} group by account_id
      )
      update article_jobs set ${begin}
      where article_id = (
        select article_id from article_jobs as job join articles on articles.id = article_id
          left join made using (account_id) left join at_work using (account_id)
        where ${isFree} and coalesce(at_work.count, 0) < ${mostOfOne}
          and network <> all(${busyNetworks as string[]}::text[])
        order by coalesce(made.count, 0) + coalesce(at_work.count, 0), asked_at
        limit 1 for update of job skip locked
      )
      returning article_id, network, is_named, tries,
        (select account_id from articles where articles.id = article_id) as account`
    if (!job) return undefined
    const { articleId, tries, ...asker } = job
    return { articleId, tries, asker: asker as unknown as Asker }
  }

  /** These are still being made here. */
  async extend(articleIds: readonly string[]) {
    await this.db.sql`
      update article_jobs set ${this.#lease.goOn} where ${this.#lease.isOwn} and article_id = any(${articleIds as string[]})`
  }

  /** False when it isn't this server's any more: somebody has deleted the article, or another server makes it. */
  async end(articleId: string): Promise<boolean> {
    const ended = await this.db.sql`
      delete from article_jobs where article_id = ${articleId} and ${this.#lease.isOwn} returning article_id`
    return ended.length > 0
  }

  /** This server ends. */
  async giveBack() {
    await this.db.sql`
      update article_jobs set ${this.#lease.giveBack} where ${this.#lease.isOwn} and leased_until > now()`
  }
}
