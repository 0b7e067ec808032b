import type { Context } from 'hono'
import type { Env } from '../answers'
import type { StoredArticle } from '../articles/ArticleShelves'
import { publishedTranslations } from '../articles/published'
import { titleOf } from '../articles/titles'
import { textsOf } from '../libraries/contents'
import type { Cover } from '../libraries/drawCover'
import { publishedLibraries } from '../libraries/published'
import type { Share, SharedKind } from './Shares'
import { uploadOf } from './uploadOf'

interface Line {
  readonly text: string
  /** In Chinese, where there is some. */
  readonly translation?: string
}

/** What everybody may know of something that is shared, also without the app. */
export interface Preview {
  readonly kind: SharedKind
  readonly title: string
  readonly description: string | null
  /** The first sentences of an article, or articles of a library. */
  readonly lines: readonly Line[]
  /** How many there are altogether. */
  readonly count: number
  readonly level: string | null
  /** Seconds. */
  readonly duration: number | null
  /** The address of one that its owner chose, or one to be drawn. */
  readonly picture: string | Cover
}

const shownLines = 4
const grounds: readonly Cover['colors'][] = [
  ['#5cc98f', '#1d8a6a'],
  ['#4fb3e8', '#2c6fc7'],
  ['#ffb347', '#e8673c'],
  ['#8d7bf0', '#5a45c9'],
  ['#ff9a76', '#f0567a'],
  ['#4fc3c7', '#1f7a9c'],
]

/** Always the same for the same thing. */
const groundOf = (id: string) => {
  const sum = [...id].reduce((sum, letter) => sum + letter.charCodeAt(0), 0)
  return grounds[sum % grounds.length] as Cover['colors']
}

/** They tell nothing of what is behind a password, or was there once. */
export const lockedPicture: Cover = { picture: 'lock', colors: ['#5cc98f', '#1d8a6a'] }
export const lostPicture: Cover = { picture: 'moon', colors: ['#6d7fa3', '#34405f'] }

/** Nothing if it has been deleted. */
export async function previewOf(c: Context<Env>, { kind, itemId }: Share): Promise<Preview | undefined> {
  if (kind === 'album') return previewLibrary(c, itemId)
  const article = await c.var.articles.shelves.findAny(itemId)
  if (!article) return undefined
  const sentences = await readSentences(c, article)
  if (sentences[0]?.text === article.title) sentences.shift() // a heading
  return {
    kind,
    title: titleOf(c, article),
    description: null,
    lines: sentences.slice(0, shownLines),
    count: sentences.length,
    level: article.vocabularyLevel,
    duration: article.duration,
    picture: { picture: 'page', colors: groundOf(itemId) },
  }
}

async function readSentences(c: Context<Env>, article: StoredArticle): Promise<Line[]> {
  const translations = publishedTranslations.get(article.id)
  if (translations)
    return article.content.split('\n').map((text, index) => ({ text, translation: translations[index] }))
  const sentences = await c.var.articles.files.readSentences(article).catch(() => []) // it isn't made yet
  return sentences.map(({ sentence, translation }) => ({ text: sentence, translation }))
}

async function previewLibrary(c: Context<Env>, id: string): Promise<Preview | undefined> {
  const published = publishedLibraries.get(id)
  const library = published ?? (await c.var.libraries.find(id))
  if (!library) return undefined
  const { shelves } = c.var.articles
  // Those of others stay out: its owner only keeps them.
  const all = await shelves.findAllOfAny(library.articleIds)
  const articles = all.filter(({ ownerId }) => ownerId === library.ownerId || ownerId === 'tavrino')
  const { name, description } = textsOf(c, library)
  return {
    kind: 'album',
    title: name,
    description,
    lines: articles.slice(0, shownLines).map((article) => ({ text: titleOf(c, article) })),
    count: articles.length,
    level: null,
    duration: null,
    picture: published?.cover ?? uploadOf(c, library.coverImage) ?? { picture: 'book', colors: groundOf(id) },
  }
}
