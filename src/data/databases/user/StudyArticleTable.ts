import type { Row } from '#/data/databases/engine/Database'
import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'

/** The columns, and under which key an article has their values. */
const keys = {
  id: 'id',
  title: 'title',
  enTitle: 'enTitle',
  type: 'type',
  status: 'status',
  addTime: 'addTime',
  updateTime: 'updateTime',
  audioUrl: 'audioUrl',
  sentencesUrl: 'sentencesUrl',
  subtitleUrl: 'subtitleUrl',
  audioRevision: 'audioRevision',
  sourceFrom: 'from',
  sourceFromId: 'fromId',
  shareInfo: 'shareInfo',
  fileTransfer: 'fileTransfer',
  duration: 'audioDuration',
  playCount: 'playCount',
}
const columns = Object.keys(keys)

type ArticleJson = Readonly<Record<string, unknown>>

const toRow = (article: ArticleJson) =>
  Object.fromEntries(Object.entries(keys).map(([column, key]) => [column, article[key]]))

/** The learner's study articles, kept so that the lists show them at once and offline. */
export class StudyArticleTable {
  static readonly createTable = `
    CREATE TABLE IF NOT EXISTS study_articles (id TEXT UNIQUE, title TEXT, enTitle TEXT, type TEXT DEFAULT 'create', status TEXT, addTime DATETIME DEFAULT CURRENT_TIMESTAMP, updateTime DATETIME DEFAULT CURRENT_TIMESTAMP, audioUrl TEXT, sentencesUrl TEXT, subtitleUrl TEXT, audioRevision TEXT, sourceFrom TEXT, sourceFromId TEXT, shareInfo TEXT, fileTransfer TEXT, duration REAL, playCount INTEGER DEFAULT 0);`

  constructor(private readonly file: DatabaseUser) {}

  insertData(article: ArticleJson): Promise<void> {
    return this.insertList([article])
  }

  /** All of them or none. */
  insertList(articles: readonly ArticleJson[]): Promise<void> {
    return this.file.use((database) =>
      database.transaction(() => {
        for (const article of articles) database.replace('study_articles', columns, toRow(article))
      }),
    )
  }

  /** Leaves an article alone that isn't there any more. */
  updateData(article: ArticleJson): Promise<void> {
    return this.file.use((database) => {
      if (database.row('SELECT id FROM study_articles WHERE id = ?', String(article.id)))
        database.replace('study_articles', columns, toRow(article))
    })
  }

  removeData(id: string): Promise<void> {
    return this.file.use((database) => database.run('DELETE FROM study_articles WHERE id = ?', id))
  }

  clearData(): Promise<void> {
    return this.file.use((database) => database.run('DELETE FROM study_articles'))
  }

  /** The last changed one first. */
  getAllData(): Promise<Row[]> {
    return this.file.use((database) => database.rows('SELECT * FROM study_articles ORDER BY updateTime DESC'))
  }
}
