import type { RowOf } from '#/data/databases/engine/Table'
import { LearnersTable, OwnTable } from './OwnTable'

const columns = {
  id: 'TEXT',
  title: 'TEXT',
  enTitle: 'TEXT',
  type: "TEXT DEFAULT 'create'",
  status: 'TEXT',
  failure: 'TEXT',
  coverImage: 'TEXT',
  addTime: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
  updateTime: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
  audioUrl: 'TEXT',
  videoUrl: 'TEXT',
  sentencesUrl: 'TEXT',
  subtitleUrl: 'TEXT',
  audioRevision: 'TEXT',
  isFavorite: 'JSON',
  author: 'JSON',
  sourceFrom: 'TEXT',
  sourceFromId: 'TEXT',
  fromExtra: 'JSON',
  shareInfo: 'JSON',
  fileTransfer: 'JSON',
  listOrder: 'INTEGER DEFAULT 0',
  content: 'TEXT',
  vocabularyLevel: 'TEXT',
  isRecommended: 'JSON',
  duration: 'REAL',
  playCount: 'INTEGER DEFAULT 0',
} as const
export const studyArticles = new OwnTable('study_articles', columns, 'id')

type ArticleJson = Readonly<Record<string, unknown>>

/** Some columns have other names than the article's values. */
const toRow = (article: ArticleJson) => ({
  ...article,
  sourceFrom: article.from,
  sourceFromId: article.fromId,
  listOrder: article.order,
  duration: article.audioDuration,
})

const fromRow = ({ userId, sourceFrom, sourceFromId, listOrder, duration, ...row }: RowOf<typeof studyArticles>) => ({
  ...row,
  from: sourceFrom,
  fromId: sourceFromId,
  order: listOrder,
  audioDuration: duration,
})

/** The learner's study articles, kept so that the lists show them at once and offline. */
export class StudyArticleTable extends LearnersTable<typeof studyArticles> {
  protected readonly table = studyArticles

  insertList(articles: readonly ArticleJson[]): Promise<void> {
    return this.use((rows) => {
      for (const article of articles) rows.replace(toRow(article))
    })
  }

  /** Puts these in the place of all others, but for those that are still on their way from this phone. */
  replaceAll(articles: readonly ArticleJson[]): Promise<void> {
    return this.use((rows) => {
      rows.delete("AND coalesce(status, '') NOT LIKE 'FILE-%'")
      for (const article of articles) rows.replace(toRow(article))
    })
  }

  /** Leaves those alone that aren't there. */
  updateList(articles: readonly ArticleJson[]): Promise<void> {
    return this.use((rows) => {
      for (const article of articles)
        if (rows.select('AND id = ?', String(article.id)).length > 0) rows.replace(toRow(article))
    })
  }

  removeData(id: string): Promise<void> {
    return this.use((rows) => rows.delete('AND id = ?', id))
  }

  /** The last changed one first. */
  getAllData(): Promise<ArticleJson[]> {
    return this.use((rows) => rows.select('ORDER BY updateTime DESC').map(fromRow))
  }
}
