import type { Database } from '#/data/databases/engine/Database'
import type { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import { OnlyCopy } from '#/data/databases/engine/OnlyCopy'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import { ChatMessageTable, chatMessage } from './ChatMessageTable'
import { GlossaryBookWordTable, glossaryBookWord } from './GlossaryBookWordTable'
import { OwnRows } from './OwnTable'
import { StudyArticleTable, studyArticles } from './StudyArticleTable'
import { WordHistoryTable, wordHistory } from './WordHistoryTable'

const schemaVersion = 13
const ownTables = [studyArticles, wordHistory, chatMessage]

/** What one learner has on this device. */
export interface TablesOfLearner {
  readonly chatMessageTable: ChatMessageTable
  readonly studyArticleTable: StudyArticleTable
  readonly wordHistoryTable: WordHistoryTable
}

/** The learners' own data on this device, and the words of published books, which are the same for all. */
export class UserDB extends OnlyCopy {
  protected readonly tag = 'UserDB'
  readonly glossaryBookWordTable: GlossaryBookWordTable
  /** By the learner's id. The page asks through `learnerTables`, which knows it. */
  readonly of = new Proxy({} as Readonly<Record<string, TablesOfLearner>>, {
    get: (_, userId): TablesOfLearner => ({
      chatMessageTable: new ChatMessageTable(this, String(userId)),
      studyArticleTable: new StudyArticleTable(this, String(userId)),
      wordHistoryTable: new WordHistoryTable(this, String(userId)),
    }),
  })

  constructor(files: DatabaseFiles, surroundings: Surroundings, clock: { now(): number }) {
    super(files, { name: 'userData.db' }, surroundings, clock)
    this.glossaryBookWordTable = new GlossaryBookWordTable(this, clock)
  }

  /** Gives what some learners have here to others. */
  rename(names: readonly (readonly [before: string, after: string])[]): Promise<void> {
    return this.use((database) =>
      database.transaction(() => {
        for (const [before, after] of names)
          for (const { name } of ownTables)
            database.run(`UPDATE OR REPLACE ${name} SET userId = ? WHERE userId = ?`, after, before)
      }),
    )
  }

  /** Deletes all that a learner has here. */
  forget(userId: string): Promise<void> {
    return this.use((database) => {
      for (const table of ownTables) new OwnRows(database, table, userId).delete()
    })
  }

  protected prepare() {
    return this.files.use(this.key, (database) => database.transaction(() => this.#migrate(database)))
  }

  #migrate(database: Database) {
    const version = Number(database.row('PRAGMA user_version')?.user_version)
    if (version > 0 && version < 10)
      for (const { name } of [glossaryBookWord, studyArticles, chatMessage])
        database.execute(`DROP TABLE IF EXISTS ${name}`)
    // What was there before its learner was named belongs to the first one.
    for (const table of ownTables)
      if (version < 13) database.remake(table)
      else database.complete(table)
    database.complete(glossaryBookWord)
    database.execute(`PRAGMA user_version = ${schemaVersion}`)
  }
}
