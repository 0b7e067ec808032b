import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { generateNamedUuid } from '#/base/digests'
import { presetVoices } from '../speech/voices'
import type { StoredArticle } from './ArticleShelves'

interface Text {
  readonly title: string
  readonly titleZh: string
  readonly level: string
  readonly topic: string
  /** How long its sound takes, known before it is made. */
  readonly seconds: number
  readonly sentences: readonly { readonly en: string; readonly zh: string }[]
}

const lines = readFileSync(join(import.meta.dirname, '../seed/articles.jsonl'), 'utf8')
  .trim()
  .split('\n')
const texts: readonly Text[] = lines.map((line) => JSON.parse(line))
const voices = Object.keys(presetVoices)
const time = new Date('2027-01-01T00:00:00.000Z')

/** The Chinese of a published article's sentences. */
export const publishedTranslations = new Map<string, readonly string[]>()

/** The articles that come with the backend, by their ids. Their sounds are made when they are first wanted. */
export const published: ReadonlyMap<string, StoredArticle> = new Map(
  texts.map(({ title, titleZh, level, seconds, sentences }, index) => {
    const id = generateNamedUuid(`article ${title}`)
    publishedTranslations.set(
      id,
      sentences.map(({ zh }) => zh),
    )
    const article: StoredArticle = {
      id,
      ownerId: 'tavrino',
      addedAt: time,
      updatedAt: time,
      status: 'DONE',
      failure: null,
      title,
      titleZh,
      content: sentences.map(({ en }) => en).join('\n'),
      subtitles: '',
      vocabularyLevel: level,
      voice: voices[(index * 7) % voices.length] ?? '',
      source: { kind: 'text', isManualFormat: true },
      from: null,
      fromId: null,
      fromExtra: null,
      picture: null,
      revision: 1,
      duration: seconds,
    }
    return [id, article]
  }),
)
