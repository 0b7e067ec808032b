import { generateMd5, generateSha1 } from '#/base/digests'
import { parseJson } from '#/base/json'
import { log, logError, logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { read } from '#/base/schema'
import { FileDownloadManager } from '#/data/downloads/FileDownloadManager'
import { documents } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import { isValidFile } from '#/platform/isValidFile'
import type { Article } from './Article'
import { type ArticleSentence, articleSentencesSchema } from './ArticleSentence'

/** The sound of an article on this phone. */
export interface ArticleAudioResource {
  readonly path: string
  /** Differs when the server has sent another file. */
  readonly version: string
}

interface App {
  readonly downloads: Pick<FileDownloadManager, 'getFilePath' | 'checkForUpdate' | 'getFileMetadata' | 'remove'>
  readonly files: Pick<Files, 'info' | 'list' | 'read' | 'move'>
}

/** Changes with the text or the sound of an article. */
const describeVersion = ({ audioRevision, audioUrl, subtitleUrl, sentencesUrl, updateTime }: Article) =>
  [audioRevision, audioUrl, subtitleUrl, sentencesUrl, updateTime].map((value) => value ?? '').join('\n')

export const isSameVersion = (one: Article, other: Article) => describeVersion(one) === describeVersion(other)

/** Names the copies of one version. */
const getAssetVersionKey = (article: Article) => generateSha1(describeVersion(article))

/** The ids come from the server and must stay names. */
const folderOf = ({ id }: Article) => `${documents}/article/${encodeURIComponent(id).replaceAll('.', '%2E')}`

function pathOf(article: Article, url: string, version = getAssetVersionKey(article)): string {
  const [ending = '.mp3'] = /\.\w+$/.exec(url.replace(/[?#].*/, '')) ?? []
  return `${folderOf(article)}/${version}/${generateMd5(url)}${ending}`
}

/** What came from this phone is the same in every version, and on whichever host of the server's it lies. */
const pathOfOriginal = (article: Article, url: string) =>
  pathOf(article, url.slice(url.lastIndexOf('/') + 1), 'original')

/** So many texts stay at hand. */
const recentCount = 8

/**
 * The sounds and sentences of articles on this phone. What is there is given at once; whether the server has something newer
 * is looked up meanwhile.
 */
export class ArticleAssets {
  static make = ({ get }: Services) => new ArticleAssets({ downloads: get(FileDownloadManager), files: get(Files) })

  readonly #listeners = new Set<(articleId: string) => void>()
  /** What was read last, by its path. */
  readonly #recent = new Map<string, readonly ArticleSentence[]>()

  constructor(private readonly app: App) {}

  /** Tells of an article whose sentences have changed since they were given. */
  onSentencesChange(listener: (articleId: string) => void): Off {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Takes over the sound or film at `path`, which now lies at `url` as well: it needn't come back from there. */
  keepOriginal(article: Article, url: string, path: string): Promise<void> {
    return this.app.files.move(path, pathOfOriginal(article, url))
  }

  /** Where the sound or film of this address is, if it came from this phone. */
  getOriginal(article: Article, url: string): Promise<string | undefined> {
    return this.#find(pathOfOriginal(article, url))
  }

  /** Downloads the sound if need be. Nothing when the article has none or it can't be had. */
  async getAudioResource(article: Article): Promise<ArticleAudioResource | undefined> {
    const { audioUrl } = article
    const path = (audioUrl && (await this.getOriginal(article, audioUrl))) || (await this.#bring(article, audioUrl))
    return path === undefined ? undefined : this.#describe(path)
  }

  /** Only what is on the phone. */
  async getCachedAudioResource(article: Article): Promise<ArticleAudioResource | undefined> {
    const { audioUrl } = article
    if (!audioUrl) return undefined
    const path = (await this.getOriginal(article, audioUrl)) ?? (await this.#find(pathOf(article, audioUrl)))
    return path === undefined ? undefined : this.#describe(path)
  }

  /** The sentences if they are at hand: a page that opens has them at once. */
  getRecentSentences(article: Article): readonly ArticleSentence[] | undefined {
    const { sentencesUrl: url } = article
    return url ? this.#recent.get(pathOf(article, url)) : undefined
  }

  /** Nothing when the article has no sentences yet or they can't be had. */
  async getSentences(article: Article): Promise<readonly ArticleSentence[] | undefined> {
    const tell = (path: string) => {
      this.#recent.delete(path)
      for (const listener of [...this.#listeners]) listener(article.id)
    }
    const path = await this.#bring(article, article.sentencesUrl, tell)
    if (path === undefined) return undefined
    const sentences = await this.#readSentences(path)
    if (sentences) return sentences
    await this.app.downloads.remove(path) // a damaged copy isn't kept: the next one may be whole
    const again = await this.#bring(article, article.sentencesUrl)
    return again === undefined ? undefined : this.#readSentences(again)
  }

  /** Has the sentences at hand before somebody opens the article. */
  async fetchAhead(article: Article): Promise<void> {
    const { sentencesUrl: url } = article
    if (!url || this.getRecentSentences(article)) return
    const path = (await this.#find(pathOf(article, url))) ?? (await this.#bring(article, url))
    if (path !== undefined) await this.#readSentences(path)
  }

  /** Forgets the copies of this article, so that they are fetched anew. */
  clearCache(article: Article): Promise<void> {
    return this.app.downloads.remove(folderOf(article))
  }

  async #find(path: string): Promise<string | undefined> {
    return (await isValidFile(this.app.files, path)) ? path : undefined
  }

  async #bring(article: Article, url: string | null, onUpdate = (_: string) => {}): Promise<string | undefined> {
    if (!url) return undefined
    const { downloads, files } = this.app
    const path = pathOf(article, url)
    if (await isValidFile(files, path)) {
      downloads.checkForUpdate(url, path).then(
        (isUpdated) => isUpdated && onUpdate(path),
        () => {},
      )
      return path
    }
    this.#recent.delete(path)
    const file = await downloads.getFilePath(url, path)
    if (file) await this.#removeOldVersions(article, path)
    log(`[ArticleAudioRefresh] ${file ? 'resolve-complete' : 'resolve-failed'} articleId=${article.id} path=${path}`)
    return file?.path
  }

  /** A sound goes only when there is a newer one: it may still be playing when only the text or the title has changed. */
  async #removeOldVersions(article: Article, newest: string) {
    const folder = folderOf(article)
    const current = `${folder}/${getAssetVersionKey(article)}/`
    const ending = newest.slice(newest.lastIndexOf('.'))
    try {
      const paths = (await this.app.files.list(folder)).map(({ path }) => path)
      for (const path of paths)
        if (!path.startsWith(current) && path.endsWith(ending)) await this.app.downloads.remove(path)
    } catch (exception) {
      logHandle(exception, 'An old version of an article stays on the phone')
    }
  }

  async #describe(path: string): Promise<ArticleAudioResource> {
    const { size = 0, modified = 0 } = (await this.app.files.info(path)) ?? {}
    return { path, version: this.app.downloads.getFileMetadata(path)?.versionKey || `file:${size}:${modified}` }
  }

  async #readSentences(path: string): Promise<readonly ArticleSentence[] | undefined> {
    const recent = this.#recent.get(path)
    if (recent) return recent
    const sentences = read(articleSentencesSchema, parseJson(await (await this.app.files.read(path)).text()))
    if (!sentences.ok) {
      logError(`>>>Sentence parseData error: ${sentences.error}`)
      return undefined
    }
    this.#recent.set(path, sentences.value)
    for (const oldest of [...this.#recent.keys()].slice(0, -recentCount)) this.#recent.delete(oldest)
    return sentences.value
  }
}
