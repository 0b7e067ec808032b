import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { type RowOf, Table } from '#/data/databases/engine/Table'

export const studyArticles = new Table('study_articles', {
  id: 'TEXT UNIQUE',
  title: 'TEXT',
  enTitle: 'TEXT',
  type: "TEXT DEFAULT 'create'",
  status: 'TEXT',
  addTime: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
  updateTime: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
  audioUrl: 'TEXT',
  sentencesUrl: 'TEXT',
  subtitleUrl: 'TEXT',
  audioRevision: 'TEXT',
  sourceFrom: 'TEXT',
  sourceFromId: 'TEXT',
  shareInfo: 'JSON',
  fileTransfer: 'JSON',
  duration: 'REAL',
  playCount: 'INTEGER DEFAULT 0',
})

type ArticleJson = Readonly<Record<string, unknown>>

/** Three columns have other names than the article's values. */
const toRow = (article: ArticleJson) => ({
  ...article,
  sourceFrom: article.from,
  sourceFromId: article.fromId,
  duration: article.audioDuration,
})

/** The learner's study articles, kept so that the lists show them at once and offline. */
export class StudyArticleTable {
  constructor(private readonly file: DatabaseUser) {}

  insertData(article: ArticleJson): Promise<void> {
    return this.insertList([article])
  }

  /** All of them or none. */
  insertList(articles: readonly ArticleJson[]): Promise<void> {
    return this.file.use((database) =>
      database.transaction(() => {
        for (const article of articles) database.replace(studyArticles, toRow(article))
      }),
    )
  }

  /** Leaves an article alone that isn't there any more. */
  updateData(article: ArticleJson): Promise<void> {
    return this.file.use((database) => {
      if (database.row('SELECT id FROM study_articles WHERE id = ?', String(article.id)))
        database.replace(studyArticles, toRow(article))
    })
  }

  removeData(id: string): Promise<void> {
    return this.file.use((database) => database.run('DELETE FROM study_articles WHERE id = ?', id))
  }

  clearData(): Promise<void> {
    return this.file.use((database) => database.run('DELETE FROM study_articles'))
  }

  /** The last changed one first. */
  getAllData(): Promise<RowOf<typeof studyArticles>[]> {
    return this.file.use((database) => database.select(studyArticles, 'ORDER BY updateTime DESC'))
  }
}
