import type { Database } from '#/data/databases/engine/Database'
import type { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import { OnlyCopy } from '#/data/databases/engine/OnlyCopy'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import { Table } from '#/data/databases/engine/Table'
import { GlossaryBookWordTable, glossaryBookWord } from './GlossaryBookWordTable'
import { StudyArticleTable, studyArticles } from './StudyArticleTable'
import { WordHistoryTable, wordHistory } from './WordHistoryTable'

const schemaVersion = 12
const chatMessage = new Table('chat_message', {
  id: 'TEXT',
  clientId: 'TEXT',
  fromUserId: 'TEXT',
  toUserId: 'TEXT',
  messageType: 'TEXT',
  content: 'TEXT',
  entities: 'TEXT',
  sendTimeStr: 'TEXT',
  messageStatus: 'TEXT',
  mediaPath: 'TEXT',
  thumbMediaPath: 'TEXT',
  functionId: 'TEXT',
  isHaveRead: 'TEXT',
})
const tables = [glossaryBookWord, studyArticles, wordHistory, chatMessage]

/** The learner's own data on this device. */
export class UserDB extends OnlyCopy {
  protected readonly tag = 'UserDB'
  readonly glossaryBookWordTable: GlossaryBookWordTable
  readonly studyArticleTable = new StudyArticleTable(this)
  readonly wordHistoryTable = new WordHistoryTable(this)

  constructor(files: DatabaseFiles, surroundings: Surroundings, clock: { now(): number }) {
    super(files, { name: 'userData.db' }, surroundings, clock)
    this.glossaryBookWordTable = new GlossaryBookWordTable(this, clock)
  }

  protected prepare() {
    return this.files.use(this.key, (database) => database.transaction(() => this.#migrate(database)))
  }

  #migrate(database: Database) {
    const version = Number(database.row('PRAGMA user_version')?.user_version)
    if (version > 0 && version < 10)
      for (const { name } of [glossaryBookWord, studyArticles, chatMessage])
        database.execute(`DROP TABLE IF EXISTS ${name}`)
    for (const table of tables) database.complete(table)
    database.execute(`PRAGMA user_version = ${schemaVersion}`)
  }
}
