import { type Outcome, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { ValueStore } from '#/base/Store'
import { normalizeENPunctuation } from '#/base/text/normalizeENPunctuation'
import { isEnglish } from '#/base/text/patterns'
import { Databases } from '#/data/databases/Databases'
import { supportedLanguages } from '#/data/databases/dictionary/supportedLanguages'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import type { ApiFailure } from '#/data/http/ApiFailure'
import { DictMode } from '#/model/profile/DictMode'
import type { Remote } from '#/platform/remote'
import { DictionaryEntry } from './DictionaryEntry'
import { DictionaryEntryTranslation } from './DictionaryEntryTranslation'
import { OnlineWords } from './OnlineWords'
import type { Word } from './Word'

type Tables = Pick<Remote<LocalDatabases>, 'dictSearchDB' | 'dictWordDB' | 'dictLanguageDB' | 'wordLookup'>

/** What was found for a word that somebody looked up. */
export interface WordDetailsUpdate {
  readonly word: string
  /** The dictionary's language at that time. */
  readonly dictLanguage: string
  /** Under the name that was looked up, also when that is only a form of the word found. */
  readonly wordInfo: Word
}

/** "child" in "child's". */
const ownerIn = (word: string): string | undefined => /^(.+)'s$/.exec(word)?.[1]

/** Looks words up, in the language that the dictionary has at that moment. */
export class WordRepository {
  static make = ({ get }: Services) => new WordRepository(get(Databases).tables, get(DictMode), get(OnlineWords))

  /** The latest word that was found, for lists that show it too. */
  readonly wordDetailsUpdates = new ValueStore<WordDetailsUpdate | undefined>(undefined)

  constructor(
    private readonly tables: Tables,
    private readonly dictionary: { readonly dbLanguage: string },
    private readonly online: Pick<OnlineWords, 'request'>,
  ) {}

  /**
   * An inflected form has the entry of its base word ("went" that of "go", "child's" that of "child"), an unknown word an
   * empty one.
   *
   * @param isRequest whether to ask the server for what the phone doesn't have.
   */
  async getWordInfo(word: string, { isRequest = true } = {}): Promise<DictionaryEntry> {
    const { dbLanguage } = this.dictionary
    const entry = await this.#findEntry(word)
    if (entry) return this.#complete(entry, word, dbLanguage)
    const answer = isRequest ? await this.requestWordInfo(word) : undefined
    return (answer?.ok && answer.value) || new DictionaryEntry(word)
  }

  /**
   * What the server knows of a word. Nothing for one that it doesn't know either.
   *
   * @param updateTime of the translation that the phone has: then only a newer one is an answer.
   */
  async requestWordInfo(
    word: string,
    { updateTime }: { updateTime?: number | null } = {},
  ): Promise<Outcome<DictionaryEntry | undefined, ApiFailure>> {
    const { dbLanguage } = this.dictionary
    const answer = await this.online.request(word, dbLanguage, updateTime)
    return answer.ok && answer.value ? success(await this.#complete(answer.value, word, dbLanguage)) : answer
  }

  /** The words whose entries `getWordInfo` finds for these. Missing are those that the phone doesn't know. */
  async findHeadwords(words: readonly string[]): Promise<ReadonlyMap<string, string>> {
    const owners = words.flatMap((word) => ownerIn(word) ?? [])
    const known = await this.tables.dictSearchDB.wordTable.findHeadwords([...words, ...owners])
    const found = new Map<string, string>()
    for (const word of words) {
      const headword = known.get(word) ?? known.get(ownerIn(word) ?? '')
      if (headword) found.set(word, headword)
    }
    return found
  }

  async getWord(word: string): Promise<Word | undefined> {
    const [found] = await this.getWords([word])
    return found
  }

  /** One answer for each word, in the same order. */
  getWords(words: readonly string[]): Promise<(Word | undefined)[]> {
    return this.tables.wordLookup.getWords(words, this.dictionary.dbLanguage)
  }

  /** The words that begin with an English text, or those whose translation holds a text in the learner's language. */
  searchWords(text: string): Promise<Word[]> {
    const { wordLookup } = this.tables
    const { dbLanguage } = this.dictionary
    const name = normalizeENPunctuation(text)
    return isEnglish(name.replaceAll(/[-.]/g, '')) // as in "able-bodied" and "a.m."
      ? wordLookup.searchWordsByName(name, dbLanguage)
      : wordLookup.searchWordsByDescription(text, dbLanguage)
  }

  /** For a text that finds nothing: which words may be meant by it. Short ones are like too many others. */
  async findSimilarWords(text: string): Promise<Word[]> {
    if (!/^[a-z]{4,20}$/i.test(text)) return []
    return this.tables.wordLookup.findSimilarWords(text, this.dictionary.dbLanguage)
  }

  async #findEntry(word: string): Promise<DictionaryEntry | undefined> {
    const { wordTable, tenseTable } = this.tables.dictSearchDB
    const { dictTable } = this.tables.dictWordDB
    let row = await dictTable.getDictionaryInfo(word)
    if (!row && !(await wordTable.searchWord(word))) {
      const form = await tenseTable.searchWordByTenseWord(word)
      const owner = ownerIn(word)
      if (!form && owner) return this.#findEntry(owner)
      row = form && (await dictTable.getDictionaryInfo(form.word))
    }
    return row && DictionaryEntry.fromJson(row)
  }

  /** Adds what the other databases know, the definitions and the forms, and tells the lists of it. */
  async #complete(entry: DictionaryEntry, lookedUp: string, dbLanguage: string): Promise<DictionaryEntry> {
    const { wordTable, tenseTable } = this.tables.dictSearchDB
    const { translationTable } = this.tables.dictLanguageDB
    const [word, translation, tenseWords, base] = await Promise.all([
      wordTable.searchWord(entry.word),
      dbLanguage in supportedLanguages ? translationTable.getTranslation(entry.dictId, dbLanguage) : undefined,
      tenseTable.searchTenseWords(entry.word),
      tenseTable.searchWordByTenseWord(entry.word),
    ])
    const forms = [entry.word, ...tenseWords.map(({ tenseWord }) => tenseWord), ...(base ? [base.word] : [])]
    const english = entry.with({
      definition: word?.description ?? entry.definition,
      dbLanguage,
      tenseWords,
      highlightWords: [...new Set(forms)],
    })
    const complete = translation ? english.translate(DictionaryEntryTranslation.fromJson(translation)) : english
    const wordInfo = { ...complete.toShowWord(), name: lookedUp }
    this.wordDetailsUpdates.value = { word: lookedUp, dictLanguage: dbLanguage, wordInfo }
    return complete
  }
}
