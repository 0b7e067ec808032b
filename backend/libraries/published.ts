import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { generateNamedUuid } from '#/base/digests'
import { published as articles } from '../articles/published'
import type { Cover } from './drawCover'
import type { Library } from './Shelf'

interface Seed extends Cover {
  readonly name: string
  readonly nameZh: string
  readonly description: string
  readonly descriptionZh: string
  /** The titles of published articles, in their order. */
  readonly articles: readonly string[]
  readonly isForExam?: boolean
}

export interface PublishedLibrary extends Library {
  readonly nameZh: string
  readonly descriptionZh: string
  readonly cover: Cover
  /** Whether it is of use to those who learn for an exam, more than to others. */
  readonly isForExam: boolean
}

const lines = readFileSync(join(import.meta.dirname, '../seed/libraries.jsonl'), 'utf8')
  .trim()
  .split('\n')
const time = new Date('2027-01-01T00:00:00.000Z')

/** The libraries that come with the backend, by their ids. */
export const publishedLibraries: ReadonlyMap<string, PublishedLibrary> = new Map(
  lines.map((line) => {
    const seed: Seed = JSON.parse(line)
    const id = generateNamedUuid(`library ${seed.name}`)
    const articleIds = seed.articles.map((title) => generateNamedUuid(`article ${title}`))
    const lost = articleIds.findIndex((id) => !articles.has(id))
    if (lost >= 0) throw new Error(`${seed.name} has no article "${seed.articles[lost]}"`)
    const { name, nameZh, description, descriptionZh, picture, colors, isForExam = false } = seed
    const facts = {
      ownerId: 'tavrino',
      addedAt: time,
      updatedAt: time,
      coverImage: null,
      document: null,
      isClosed: false,
    }
    return [
      id,
      { id, name, nameZh, description, descriptionZh, articleIds, cover: { picture, colors }, isForExam, ...facts },
    ]
  }),
)
