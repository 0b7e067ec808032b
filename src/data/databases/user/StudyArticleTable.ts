import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { type RowOf, Table } from '#/data/databases/engine/Table'

export const studyArticles = new Table('study_articles', {
  id: 'TEXT UNIQUE',
  title: 'TEXT',
  enTitle: 'TEXT',
  type: "TEXT DEFAULT 'create'",
  status: 'TEXT',
  failure: 'TEXT',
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
})

type ArticleJson = Readonly<Record<string, unknown>>

/** Some columns have other names than the article's values. */
const toRow = (article: ArticleJson) => ({
  ...article,
  sourceFrom: article.from,
  sourceFromId: article.fromId,
  listOrder: article.order,
  duration: article.audioDuration,
})

const fromRow = ({ sourceFrom, sourceFromId, listOrder, duration, ...row }: RowOf<typeof studyArticles>) => ({
  ...row,
  from: sourceFrom,
  fromId: sourceFromId,
  order: listOrder,
  audioDuration: duration,
})

/** The learner's study articles, kept so that the lists show them at once and offline. */
export class StudyArticleTable {
  constructor(private readonly file: DatabaseUser) {}

  /** All of them or none. */
  insertList(articles: readonly ArticleJson[]): Promise<void> {
    return this.file.use((database) =>
      database.transaction(() => {
        for (const article of articles) database.replace(studyArticles, toRow(article))
      }),
    )
  }

  /** Puts these in the place of all others, but for those that are still on their way from this phone. */
  replaceAll(articles: readonly ArticleJson[]): Promise<void> {
    return this.file.use((database) =>
      database.transaction(() => {
        database.run("DELETE FROM study_articles WHERE coalesce(status, '') NOT LIKE 'FILE-%'")
        for (const article of articles) database.replace(studyArticles, toRow(article))
      }),
    )
  }

  /** Leaves those alone that aren't there. */
  updateList(articles: readonly ArticleJson[]): Promise<void> {
    return this.file.use((database) =>
      database.transaction(() => {
        for (const article of articles)
          if (database.row('SELECT id FROM study_articles WHERE id = ?', String(article.id)))
            database.replace(studyArticles, toRow(article))
      }),
    )
  }

  removeData(id: string): Promise<void> {
    return this.file.use((database) => database.run('DELETE FROM study_articles WHERE id = ?', id))
  }

  /** The last changed one first. */
  getAllData(): Promise<ArticleJson[]> {
    return this.file.use((database) => database.select(studyArticles, 'ORDER BY updateTime DESC').map(fromRow))
  }
}
