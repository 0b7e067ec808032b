import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { Table } from '#/data/databases/engine/Table'

/** The words of the ready-made word books. */
export const glossaryBookWord = new Table('glossary_book_word', {
  id: 'INTEGER PRIMARY KEY',
  glossaryBookId: 'TEXT',
  word: 'TEXT',
  addTime: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
})

export interface GlossaryBookWordRow {
  readonly id: number
  readonly glossaryBookId: string
  readonly word: string
  readonly addTime: string
}

/** Local time to the microsecond, so that the words of one list differ and keep their order. */
function addTimeOf(now: number, index: number): string {
  const time = now + Math.floor(index / 1000)
  const local = new Date(time - new Date(time).getTimezoneOffset() * 60_000)
  return local.toISOString().replace('Z', String(index % 1000).padStart(3, '0'))
}

export class GlossaryBookWordTable {
  constructor(
    private readonly file: DatabaseUser,
    private readonly clock: { now(): number },
  ) {}

  replaceWords(glossaryBookId: string, words: readonly string[]): Promise<void> {
    const now = this.clock.now()
    return this.file.use((database) =>
      database.transaction(() => {
        database.run('DELETE FROM glossary_book_word WHERE glossaryBookId = ?', glossaryBookId)
        for (const [index, word] of words.entries())
          database.replace(glossaryBookWord, { glossaryBookId, word, addTime: addTimeOf(now, index) })
      }),
    )
  }

  getWords(glossaryBookId: string): Promise<GlossaryBookWordRow[]> {
    return this.file.use((database) =>
      database.rows<GlossaryBookWordRow>(
        'SELECT * FROM glossary_book_word WHERE glossaryBookId = ? ORDER BY addTime, id',
        glossaryBookId,
      ),
    )
  }

  getCount(glossaryBookId: string): Promise<number> {
    return this.file.use(
      (database) =>
        database.row<{ count: number }>(
          'SELECT count(*) AS count FROM glossary_book_word WHERE glossaryBookId = ?',
          glossaryBookId,
        )?.count ?? 0,
    )
  }

  /** Those of these words that one of the books holds. */
  findWords(glossaryBookIds: readonly string[], words: readonly string[]): Promise<string[]> {
    return this.file.use((database) =>
      database
        .rows<{ word: string }>(
          `SELECT DISTINCT word FROM glossary_book_word
           WHERE glossaryBookId IN (SELECT value FROM json_each(?)) AND word IN (SELECT value FROM json_each(?))`,
          JSON.stringify(glossaryBookIds),
          JSON.stringify(words),
        )
        .map(({ word }) => word),
    )
  }

  getWord(glossaryBookId: string, word: string): Promise<GlossaryBookWordRow | undefined> {
    return this.file.use((database) =>
      database.row<GlossaryBookWordRow>(
        'SELECT * FROM glossary_book_word WHERE glossaryBookId = ? AND word = ? COLLATE NOCASE LIMIT 1',
        glossaryBookId,
        word,
      ),
    )
  }
}
