import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { Account } from '../accounts/Accounts'
import type { StoryWish } from '../language/story'
import { replaceFile } from '../replaceFile'
import type { Closed, Shares } from '../share/Shares'
import type { Uploads } from '../Uploads'
import { published } from './published'

/** What an article is made of. */
export type Source =
  | { readonly kind: 'text'; readonly isManualFormat: boolean }
  | { readonly kind: 'story'; readonly wish: StoryWish }
  | { readonly kind: 'recording'; readonly file: string; readonly isFilm: boolean; readonly subtitles: string }
  /** Of another site, which the article names by its `from` and `fromId`. */
  | { readonly kind: 'film'; readonly url: string; readonly pictureUrl: string | null }

/** Why an article couldn't be made. */
export type Failure = 'noEnglish' | 'noStory' | 'noListener' | 'noSubtitles' | 'nothingSaid' | 'serverBusy' | 'unknown'

export interface StoredArticle {
  readonly id: string
  readonly ownerId: string
  readonly addTime: string
  updateTime: string
  status: 'PROCESSING' | 'DONE' | 'FAILED' | 'DELETED' | Closed
  failure: Failure | null
  title: string
  /** The Chinese title, where there is one. */
  titleZh: string | null
  content: string
  vocabularyLevel: string | null
  voice: string
  source: Source
  from: string | null
  fromId: string | null
  fromExtra: object | null
  /** The name of its file, for films of other sites. */
  picture?: string
  /** Its place in the library or group that is asked for: the largest comes first. */
  order: number
  /** Counts up with each making: the files' names hold it. */
  revision: number
  duration: number | null
}

interface Saved {
  readonly articles: Map<string, StoredArticle>
  /** By account: the articles of others that it keeps, and since when. */
  readonly favorites: Map<string, Readonly<Record<string, string>>>
  /** By account: how often it has heard each article to the end. */
  readonly plays: Map<string, Readonly<Record<string, number>>>
  /** By account: the last times that were counted. */
  readonly countedSessions: Map<string, readonly string[]>
}

const read = (file: string): Saved => {
  const saved = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
  return {
    articles: new Map(saved.articles),
    favorites: new Map(saved.favorites),
    plays: new Map(saved.plays),
    countedSessions: new Map(saved.countedSessions),
  }
}

/** More than an app has waiting that may come again. */
const rememberedSessions = 500

/** As many published ones does a new learner find. */
const giftCount = 6
const usualLevel = 'A2'

/** What is left of an article for those who kept it, after its owner has deleted it or stopped sharing it. */
const close = (article: StoredArticle, status: 'DELETED' | Closed): StoredArticle => ({
  ...article,
  status,
  content: '',
  revision: 0,
  source: { kind: 'text', isManualFormat: false },
})

/** The learners' articles, in one small file, and their sounds and sentences in a folder each. */
export class ArticleShelves {
  readonly #saved: Saved
  readonly #file: string
  #isClosed = false

  constructor(
    readonly folder: string,
    /** The learners' recordings. */
    private readonly uploads: Pick<Uploads, 'release'>,
    private readonly shares: Pick<Shares, 'whyClosed' | 'forgetItem'>,
  ) {
    mkdirSync(folder, { recursive: true })
    this.#file = join(folder, 'articles.json')
    this.#saved = read(this.#file)
  }

  get unfinished(): StoredArticle[] {
    return [...this.#saved.articles.values()].filter(({ status }) => status === 'PROCESSING')
  }

  /** The titles of the stories that the learner of this one has had told. */
  storiesOf({ ownerId, id }: StoredArticle): string[] {
    const own = [...this.#saved.articles.values()].filter((one) => one.ownerId === ownerId && one.id !== id)
    return own.filter(({ source }) => source.kind === 'story').map(({ title }) => title)
  }

  /** Whether nobody has deleted it meanwhile. */
  has({ id, ownerId }: StoredArticle): boolean {
    return this.#saved.articles.get(id)?.ownerId === ownerId
  }

  /** One that this learner may see: an own or published one, one that is shared, or what is left of one that was. */
  find(account: Account, id: string): StoredArticle | undefined {
    const article = this.findAny(id)
    if (!article || article.ownerId === account.id || published.has(id)) return article
    const closed = article.status === 'DELETED' ? 'DELETED' : this.shares.whyClosed(account.id, article)
    if (!closed) return article
    return Object.hasOwn(this.favoritesOf(account), id) ? close(article, closed) : undefined
  }

  /** Whoever may see it. */
  findAny(id: string): StoredArticle | undefined {
    return published.get(id) ?? this.#saved.articles.get(id)
  }

  /** One that this learner may change. */
  findOwn(account: Account, id: string): StoredArticle | undefined {
    const article = this.#saved.articles.get(id)
    return article?.ownerId === account.id ? article : undefined
  }

  /** The learner's own articles and those that the learner keeps. */
  list(account: Account): StoredArticle[] {
    const own = [...this.#saved.articles.values()].filter(({ ownerId }) => ownerId === account.id)
    const favorites = Object.entries(this.favoritesOf(account)).flatMap(([id, addTime]) => {
      const article = this.find(account, id)
      return article && article.ownerId !== account.id ? { ...article, addTime } : []
    })
    return [...own, ...favorites]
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

  /** A new learner finds some published ones there. */
  favoritesOf(account: Account): Readonly<Record<string, string>> {
    const { id } = account
    const known = this.#saved.favorites.get(id)
    if (known) return known
    const gifts = this.#publishedFor(account).slice(0, giftCount)
    const now = Date.now()
    const favorites = Object.fromEntries(gifts.map((gift, index) => [gift.id, new Date(now - index).toISOString()]))
    this.#saved.favorites.set(id, favorites)
    this.#save()
    return favorites
  }

  add(
    account: Account,
    article: Pick<StoredArticle, 'title' | 'content' | 'vocabularyLevel' | 'voice' | 'source'> & Partial<StoredArticle>,
  ): StoredArticle {
    this.favoritesOf(account) // the gifts come before what a learner makes
    const time = new Date().toISOString()
    const added: StoredArticle = {
      id: randomUUID(),
      ownerId: account.id,
      addTime: time,
      updateTime: time,
      status: 'PROCESSING',
      failure: null,
      titleZh: null,
      from: null,
      fromId: null,
      fromExtra: null,
      order: 0,
      revision: 0,
      duration: null,
      ...article,
    }
    this.#saved.articles.set(added.id, added)
    this.#save()
    return added
  }

  change(article: StoredArticle, change: Partial<StoredArticle>) {
    Object.assign(article, change, { updateTime: new Date().toISOString() })
    this.#save()
  }

  /** False when this time was counted before: the app may not have heard the answer. */
  addPlay(account: Account, id: string, sessionId: string): boolean {
    const { plays, countedSessions } = this.#saved
    const counted = countedSessions.get(account.id) ?? []
    if (counted.includes(sessionId)) return false
    countedSessions.set(account.id, [...counted, sessionId].slice(-rememberedSessions))
    plays.set(account.id, { ...plays.get(account.id), [id]: this.countPlays(account, id) + 1 })
    this.#save()
    return true
  }

  countPlays(account: Account, id: string): number {
    return this.#saved.plays.get(account.id)?.[id] ?? 0
  }

  /** One of somebody else's comes into the learner's list. */
  keep(account: Account, id: string) {
    const favorites = this.favoritesOf(account)
    if (this.findOwn(account, id) || Object.hasOwn(favorites, id)) return
    this.#saved.favorites.set(account.id, { ...favorites, [id]: new Date().toISOString() })
    this.#save()
  }

  /** It leaves the learner's list; an own one stays. */
  unkeep(account: Account, id: string) {
    const { [id]: _, ...others } = this.favoritesOf(account)
    this.#saved.favorites.set(account.id, others)
    this.#save()
  }

  /** An own article is gone for everybody, another one only for this learner. */
  remove(account: Account, id: string) {
    this.unkeep(account, id)
    const own = this.findOwn(account, id)
    if (own) this.#delete(own)
    const isKept = [...this.#saved.favorites.values()].some((favorites) => Object.hasOwn(favorites, id))
    if (own && isKept) this.#saved.articles.set(id, { ...close(own, 'DELETED'), ownerId: '' })
    this.#save()
  }

  /** All that an account had. */
  forget(accountId: string) {
    const { articles, ...others } = this.#saved
    for (const article of articles.values()) if (article.ownerId === accountId) this.#delete(article)
    for (const ofAccounts of Object.values(others)) ofAccounts.delete(accountId)
    this.#save()
  }

  #delete({ id, ownerId, source }: StoredArticle) {
    const { articles } = this.#saved
    articles.delete(id)
    this.shares.forgetItem(id)
    rmSync(join(this.folder, id), { recursive: true, force: true })
    if (source.kind !== 'recording') return
    const isNeeded = [...articles.values()].some(
      (other) => other.ownerId === ownerId && 'file' in other.source && other.source.file === source.file,
    )
    if (!isNeeded) this.uploads.release(ownerId, source.file)
  }

  close() {
    this.#isClosed = true
  }

  #save() {
    if (this.#isClosed) return
    const saved = Object.fromEntries(Object.entries(this.#saved).map(([name, map]) => [name, [...map]]))
    replaceFile(this.#file, JSON.stringify(saved))
  }
}
