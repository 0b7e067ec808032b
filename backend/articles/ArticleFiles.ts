import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { Context } from 'hono'
import { generateMd5 } from '#/base/digests'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { DiskStore } from '../files/DiskStore'
import { contentOf } from '../files/FileStore'
import type { Files } from '../files/Files'
import { sendFile, sendStored } from '../files/sendFile'
import type { StoredArticle } from './ArticleShelves'
import { published } from './published'

type Made = Pick<StoredArticle, 'id' | 'revision'>

export const soundName = ({ revision }: Pick<Made, 'revision'>) => `${revision}.mp3`
export const sentencesName = ({ revision }: Pick<Made, 'revision'>) => `${revision}.json`

/**
 * The sounds, sentences and pictures of articles. All servers share those of learners. Each machine has those of published
 * articles for itself, since it can make them at any time.
 */
export class ArticleFiles {
  constructor(
    private readonly files: Files,
    private readonly publishedFolder: string,
  ) {}

  /** Whether a published article has been made here. */
  isPrepared(article: Made): boolean {
    return existsSync(join(this.#folderOf(article.id) ?? '', sentencesName(article)))
  }

  async write({ id, revision }: Made, name: string, data: string | Uint8Array) {
    const [folder, content] = [this.#folderOf(id), contentOf(data)]
    if (folder) return new DiskStore(folder).write(name, content)
    await this.files.put(`articles/${id}/${name}`, content, { articleId: id })
    // Phones may still be loading the last ones, but not those before.
    const isOld = (file: { name: string }) => Number.parseInt(basename(file.name), 10) < revision - 1
    await this.files.remove((await this.files.list(`articles/${id}/`)).filter(isOld))
  }

  /** Of an article that is made. */
  async readSentences(article: Made): Promise<ArticleSentence[]> {
    const [folder, name] = [this.#folderOf(article.id), sentencesName(article)]
    if (folder) return JSON.parse(await readFile(join(folder, name), 'utf8'))
    const file = await this.files.find(`articles/${article.id}/${name}`)
    if (!file) throw new Error(`The article ${article.id} has no sentences`)
    return new Response(await file.read()).json()
  }

  /** Nothing when there is no such file. */
  async send(c: Context, id: string, name: string): Promise<Response | undefined> {
    const folder = this.#folderOf(id)
    return folder ? sendFile(c, folder, `/${name}`) : sendStored(c, await this.files.find(`articles/${id}/${name}`))
  }

  /** Of published ones. It follows their text, which may be mended. */
  #folderOf(id: string): string | undefined {
    const article = published.get(id)
    return article && join(this.publishedFolder, generateMd5(article.voice + article.content))
  }
}
