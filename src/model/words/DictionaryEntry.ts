import { type InferOutput, nullish, parse, pipe, string, transform, unknown } from 'valibot'
import type { JsonObject } from '#/base/json'
import { list, maybe, record, wholeNumber } from '#/base/schema'
import { supportedLanguages } from '#/data/databases/dictionary/supportedLanguages'
import { ChineseDefinitionPunctuationNormalizer } from './ChineseDefinitionPunctuationNormalizer'
import type { DictionaryEntryTranslation } from './DictionaryEntryTranslation'
import { type Meaning, parseDefinition } from './parseDefinition'
import { type TenseType, type TenseWord, tenseTypes } from './TenseType'
import type { Word } from './Word'
import { mapSentenceLists, type SentenceLists, sentenceListEntries, type WordSentenceEntry } from './WordSentenceEntry'

const wordTypes = nullish(list(record({ w: string(), t: string() })), [])

/** Synonyms and antonyms. */
export type RelatedWordEntry = InferOutput<typeof relatedWordsSchema>
const relatedWordsSchema = record({ s: wordTypes, a: wordTypes })

/** The parts of an entry as the word page shows them. */
export type EntrySection = 'definition' | 'relatedWords' | Exclude<keyof SentenceLists, 'associates'>

/** All that the dictionary has on a word. Made from a word alone, it is the entry of one that isn't in the dictionary. */
export class DictionaryEntry implements SentenceLists {
  /** Empty when the word isn't in the dictionary. */
  readonly dictId: string = ''
  /** The word divided by hyphens. */
  readonly syllable: string | null = null
  /** British and American. */
  readonly phonetic: readonly string[] = []
  readonly tags: readonly string[] = []
  readonly relatedWords: RelatedWordEntry = { s: [], a: [] }
  readonly associates: readonly WordSentenceEntry[] = []
  readonly phrases: readonly WordSentenceEntry[] = []
  readonly exampleSentences: readonly WordSentenceEntry[] = []
  readonly nativeExampleSentences: readonly WordSentenceEntry[] = []
  readonly status: string | null = null
  readonly updateTime: number | null = null
  readonly frq: number = 0
  /** In English. */
  readonly definition: string | null = null

  /** The dictionary's language when the word was looked up; what follows is in this language. */
  readonly dbLanguage: string = 'en_US'
  readonly translation: string | null = null
  readonly translateUpdateTime: number | null = null

  readonly tenseWords: readonly TenseWord[] = []
  /** The word in all its forms, to be found in sentences. */
  readonly highlightWords: readonly string[] = []

  constructor(
    readonly word: string,
    fields: Partial<DictionaryEntry> = {},
  ) {
    Object.assign(this, fields)
  }

  /** Fails when a value is of the wrong kind. */
  static fromJson(json: JsonObject): DictionaryEntry {
    return parse(dictionaryEntrySchema, json)
  }

  /** That of the voice which says the word: the American one, if it is known. */
  get spokenPhonetic(): string | undefined {
    return this.phonetic.at(-1)
  }

  /** The same entry with other values. */
  with(fields: Partial<DictionaryEntry>): DictionaryEntry {
    return new DictionaryEntry(this.word, { ...this, ...fields })
  }

  /** The same entry with what another database says of it in the learner's language. */
  translate(other: DictionaryEntryTranslation): DictionaryEntry {
    const lists = mapSentenceLists((list) => {
      const isComplete = other[list].length === this[list].length
      // The files are upgraded one by one, so the other one may be older and know other sentences.
      return this[list].map((sentence, index) => {
        const { s, t } = other[list][index] ?? {}
        return isComplete && (s ?? sentence.s) === sentence.s ? { ...sentence, t: t ?? null } : sentence
      })
    })
    const translation = other.description?.trim() ? other.description : this.translation
    return this.with({ ...lists, translation, translateUpdateTime: other.updateTime })
  }

  /** In the learner's language as soon as there is a translation. */
  getDefinition(): string {
    return ChineseDefinitionPunctuationNormalizer.normalize(this.translation || this.definition || '')
  }

  getParsedDefinitionList(): Meaning[] {
    return parseDefinition(this.getDefinition(), this.#isChinese ? '；' : ';')
  }

  /** The definition without parts of speech, to be read aloud or guessed from. What noun and verb share is told once. */
  getFilterDefinitionMeaning(): string {
    const separator = this.#isChinese ? '；' : '; '
    const meanings = this.getParsedDefinitionList().flatMap(({ meaning }) => meaning.split(separator))
    return [...new Set(meanings)].filter(Boolean).join(separator)
  }

  /** The sentences for a word card, those with a recording first. */
  getGlossaryExamples(): readonly WordSentenceEntry[] {
    const sentences = [...this.nativeExampleSentences, ...this.exampleSentences]
    return sentences.length > 8 ? sentences.slice(0, 7) : sentences
  }

  hasExamples(): boolean {
    return this.exampleSentences.length > 0 || this.nativeExampleSentences.length > 0
  }

  displayTags(): string {
    return this.tags.join(' / ')
  }

  /** Whether a translation is still missing, in one section or in any. */
  isTranslating(tab?: EntrySection): boolean {
    if (!(this.dbLanguage in supportedLanguages)) return false
    const isMissing: Record<EntrySection, boolean> = {
      definition: !this.translation,
      relatedWords: this.associates.some(({ t }) => !t),
      phrases: this.phrases.some(({ t }) => !t),
      exampleSentences: this.exampleSentences.some(({ t }) => !t),
      nativeExampleSentences: this.nativeExampleSentences.some(({ t }) => !t),
    }
    return tab ? isMissing[tab] : Object.values(isMissing).includes(true)
  }

  /** The forms of a verb by their kinds. */
  getTenseWords(): [type: TenseType, words: string[]][] {
    const groups = new Map<string, string[]>()
    for (const { tenseType, tenseWord } of this.tenseWords)
      if (tenseType in tenseTypes) groups.set(tenseType, [...(groups.get(tenseType) ?? []), tenseWord])
    return [...groups] as [TenseType, string[]][]
  }

  /** For lists and the history. */
  toShowWord(): Word {
    return { ...this.toWord(), description: this.getDefinition() }
  }

  /** For the table `search`. */
  toWord(): Word {
    return { dictId: this.dictId, name: this.word, description: this.definition, frq: this.frq }
  }

  /** For the table `words`, which is the same for all languages. */
  toDBJson(): object {
    return { ...this, ...mapSentenceLists((list) => this[list].map(({ i, s, q }) => ({ i, s, q }))) }
  }

  /** For the table `translation`. */
  toTranslationEntry(): DictionaryEntryTranslation {
    const lists = mapSentenceLists((list) => this[list])
    return { dictId: this.dictId, description: this.translation, ...lists, updateTime: this.translateUpdateTime }
  }

  get #isChinese(): boolean {
    return this.dbLanguage.startsWith('zh')
  }
}

const texts = nullish(list(pipe(unknown(), transform(String))), [])

/** An entry as the server writes it. */
export const dictionaryEntrySchema = pipe(
  record({
    word: string(),
    dictId: string(),
    syllable: maybe(string()),
    phonetic: texts,
    tags: texts,
    relatedWords: nullish(relatedWordsSchema, {}),
    ...sentenceListEntries,
    status: maybe(string()),
    updateTime: maybe(wholeNumber),
    frq: nullish(wholeNumber, 0),
    definition: maybe(string()),
    translation: maybe(string()),
    translateUpdateTime: maybe(wholeNumber),
  }),
  transform(({ word, ...fields }) => new DictionaryEntry(word, fields)),
)
