import { logError } from '#/base/log'
import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { search } from './tables'

export interface SearchRow {
  readonly dictId: string
  readonly name: string
  readonly description: string | null
}

/** Follows every other text in the order of an index. */
const end = '\u{10ffff}'

/** The headwords with their short definitions and frequencies. */
export class WordTable {
  constructor(private readonly file: DatabaseUser) {}

  insertData(data: SearchRow & { readonly frq?: number }): Promise<void> {
    return this.file.use((database) => database.replace(search, { ...data, frq: data.frq ?? 0 }))
  }

  /** Capitals don't matter, but "US" and "us" are two words: what is written the same way comes first. */
  searchWord(word: string): Promise<SearchRow | undefined> {
    return this.file.use((database) =>
      database.row<SearchRow>(
        'SELECT dictId, name, description FROM search WHERE name = ?1 COLLATE NOCASE ORDER BY name = ?1 DESC, frq DESC LIMIT 1',
        word,
      ),
    )
  }

  /**
   * The 50 most frequent words that begin with the text, in which "%" and "_" mean themselves. The word that it is comes
   * first, however rare: whoever has typed "ant" to its end means no Anthony.
   */
  searchWordsByName(prefix: string): Promise<SearchRow[]> {
    return this.file.use((database) =>
      database.rows<SearchRow>(
        `SELECT dictId, name, description FROM search WHERE id IN (
           SELECT id FROM search WHERE name >= ?1 COLLATE NOCASE AND name < ?2 COLLATE NOCASE
           ORDER BY name = ?1 COLLATE NOCASE DESC, frq DESC LIMIT 50
         ) ORDER BY name = ?1 COLLATE NOCASE DESC, frq DESC`,
        prefix,
        prefix + end,
      ),
    )
  }

  /** Those that have the text as an inflected form, the most frequent first. A sentence may begin with it. */
  searchBaseWords(form: string): Promise<SearchRow[]> {
    return this.file.use((database) =>
      database.rows<SearchRow>(
        `SELECT dictId, name, description FROM search
         WHERE name IN (SELECT word FROM tense WHERE tenseWord IN (?1, lower(?1))) ORDER BY frq DESC`,
        form,
      ),
    )
  }

  /** Those of the names that are words or forms of words: first those that begin with the letter, the most frequent first. */
  searchWordsAmong(names: readonly string[], letter: string): Promise<SearchRow[]> {
    return this.file.use((database) =>
      database.rows<SearchRow>(
        `WITH wanted AS (SELECT value FROM json_each(?))
         SELECT dictId, name, description FROM search
         WHERE name COLLATE NOCASE IN wanted OR name IN (SELECT word FROM tense WHERE tenseWord IN wanted)
         ORDER BY name LIKE ? DESC, frq DESC LIMIT 3`,
        JSON.stringify(names),
        `${letter}%`,
      ),
    )
  }

  /** Under which words the dictionary has these: a headword itself, an inflected form its base word. Unknown ones are missing. */
  async findHeadwords(words: readonly string[]): Promise<Map<string, string>> {
    const rows = await this.file.use((database) =>
      database.rows<{ word: string; headword: string | null }>(
        `SELECT value AS word, coalesce(
           (SELECT name FROM search WHERE name = value COLLATE NOCASE LIMIT 1),
           (SELECT word FROM tense WHERE tenseWord = value ORDER BY id LIMIT 1)
         ) AS headword FROM json_each(?)`,
        JSON.stringify(words),
      ),
    )
    return new Map(rows.flatMap(({ word, headword }) => (headword ? [[word, headword] as const] : [])))
  }

  /** At most 20, the most frequent first. */
  searchWordsByDicts(dictIds: readonly string[]): Promise<SearchRow[]> {
    return this.file.use((database) =>
      database.rows<SearchRow>(
        `SELECT dictId, name, description FROM search WHERE dictId IN (SELECT value FROM json_each(?))
         ORDER BY frq DESC LIMIT 20`,
        JSON.stringify(dictIds),
      ),
    )
  }

  /** By the words in lower case. An inflected form is as frequent as its base word; unknown words are missing. */
  async getWordFrequencies(words: readonly string[]): Promise<Map<string, number>> {
    const wanted = new Set(words.map((word) => word.trim().toLowerCase()).filter(Boolean))
    if (wanted.size === 0) return new Map()
    const headwords = 'search ON search.name = wanted.value COLLATE NOCASE'
    const baseWords = `tense ON tense.tenseWord = wanted.value JOIN search ON search.name = tense.word COLLATE NOCASE`
    try {
      return await this.file.use((database) => {
        const frequencies = new Map<string, number>()
        for (const source of [headwords, baseWords]) {
          const rows = database.rows<{ word: string; frequency: number | null }>(
            `SELECT wanted.value AS word, max(frq) AS frequency FROM json_each(?) AS wanted JOIN ${source} GROUP BY word`,
            JSON.stringify([...wanted].filter((word) => !frequencies.has(word))),
          )
          for (const { word, frequency } of rows) frequencies.set(word, Math.trunc(Number(frequency)) || 0)
        }
        return frequencies
      })
    } catch (error) {
      logError(`查询词频失败: ${error}`)
      return new Map()
    }
  }

  getTotalCount(): Promise<number> {
    return this.file.use((database) => database.count(search))
  }
}
