import type { DictSearchDB } from './DictSearchDB'
import type { DictTranslationTable } from './DictTranslationTable'
import { spellingsNear } from './spellingsNear'
import { supportedLanguages } from './supportedLanguages'
import type { SearchRow } from './WordTable'

/**
 * Words as lists show them, with their definitions in the learner's language. A list needs two databases; asked here, it
 * takes one message to the worker and not one for each word.
 */
export class WordLookup {
  constructor(
    private readonly search: Pick<DictSearchDB, 'wordTable' | 'tenseTable'>,
    private readonly translations: DictTranslationTable,
  ) {}

  /**
   * First the word that the text is, then every word that it is a form of: "leaves" is a word of its own and belongs to
   * leaf and to leave; "made" is none, but madeira and others begin with it.
   */
  async searchWordsByName(prefix: string, language: string): Promise<SearchRow[]> {
    const { wordTable } = this.search
    const found = await wordTable.searchWordsByName(prefix)
    const own = found.filter(({ name }) => name.toLowerCase() === prefix.toLowerCase())
    const words = [...own, ...(await wordTable.searchBaseWords(prefix)), ...found]
    return this.#translate([...new Map(words.map((word) => [word.dictId, word])).values()], language)
  }

  /** At most three whose spelling is close to the text. Who types "adress" rather means "address" than "dress". */
  async findSimilarWords(text: string, language: string): Promise<SearchRow[]> {
    return this.#translate(await this.search.wordTable.searchWordsAmong(spellingsNear(text), text.charAt(0)), language)
  }

  /** Nothing for a language without a translation database. */
  async searchWordsByDescription(text: string, language: string): Promise<SearchRow[]> {
    if (!(language in supportedLanguages)) return []
    const found = await this.translations.searchWordsByDescription(text, language)
    const dictIds = found.map(({ dictId }) => String(dictId))
    return this.#translate(await this.search.wordTable.searchWordsByDicts(dictIds), language)
  }

  /** One answer for each word, in the same order. An inflected form has the definition of its base word. */
  async getWords(words: readonly string[], language: string): Promise<(SearchRow | undefined)[]> {
    const rows = await Promise.all(words.map((word) => this.#findWord(word)))
    const known = rows.filter((row) => row !== undefined)
    const translated = new Map((await this.#translate(known, language)).map((row) => [row.name, row]))
    return rows.map((row) => row && translated.get(row.name))
  }

  async #findWord(word: string): Promise<SearchRow | undefined> {
    const { wordTable, tenseTable } = this.search
    const own = await wordTable.searchWord(word)
    if (own) return own
    const form = await tenseTable.searchWordByTenseWord(word)
    const base = form && (await wordTable.searchWord(form.word))
    return base && { ...base, name: word }
  }

  async #translate(rows: SearchRow[], language: string): Promise<SearchRow[]> {
    if (rows.length === 0 || !(language in supportedLanguages)) return rows
    const descriptions = await this.translations.getDescriptions(
      rows.map((row) => row.dictId),
      language,
    )
    return rows.map((row) => {
      const description = descriptions.get(row.dictId)
      return description === undefined ? row : { ...row, description }
    })
  }
}
