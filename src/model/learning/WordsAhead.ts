import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import {
  type GlossaryWordChoice,
  GlossaryWordOptionsRepository,
  optionChoices,
} from '#/model/books/GlossaryWordOptionsRepository'
import { VoiceFiles } from '#/model/voice/VoiceFiles'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { WordRepository } from '#/model/words/WordRepository'

/** What a card has to know of its word. */
export interface LearningWord {
  /** Without a `dictId` when nobody knows the word. */
  readonly entry: DictionaryEntry
  /** To choose from; none when the word can't be asked so. */
  readonly choices: readonly GlossaryWordChoice[]
}

const isEntryFor = ({ dictId, word, highlightWords }: DictionaryEntry, wanted: string) =>
  dictId !== '' && [word, ...highlightWords].some((form) => form.trim().toLowerCase() === wanted.trim().toLowerCase())

/** The words of a day's cards, read ahead with their sounds: the next question is then there at once. */
export class WordsAhead {
  static open = ({ get }: Services) =>
    new WordsAhead(get(WordRepository), get(GlossaryWordOptionsRepository), get(VoiceFiles))

  readonly #known = new Map<string, LearningWord>()
  readonly #loading = new Map<string, Promise<LearningWord>>()
  #coming: readonly string[] = []

  constructor(
    private readonly dictionary: Pick<WordRepository, 'getWordInfo'>,
    private readonly options: Pick<
      GlossaryWordOptionsRepository,
      'fetchGlossaryWordOptionsByWords' | 'getGlossaryWordOptions'
    >,
    private readonly voices: Pick<VoiceFiles, 'prepareAudio'>,
  ) {}

  /** The answers to choose from for a whole day, in one go. */
  async fetchChoices(words: readonly string[]) {
    try {
      await this.options.fetchGlossaryWordOptionsByWords(words)
    } catch (exception) {
      logHandle(exception, 'The answers to choose from could not be fetched')
    }
  }

  /** A word that was read already. */
  get(word: string): LearningWord | undefined {
    return this.#known.get(word)
  }

  /** Looks a word up. Never fails: nobody may know it. */
  load(word: string): Promise<LearningWord> {
    const loading = this.#loading.get(word) ?? this.#read(word)
    this.#loading.set(word, loading)
    return loading
  }

  /** Reads what comes next and fetches its sounds, one word after the other, until others are asked for. */
  async prepare(words: readonly string[]) {
    this.#coming = words
    for (const word of words) {
      if (this.#coming !== words) return
      if (!this.get(word)?.choices.length) await this.load(word) // it may have come late
      await this.voices
        .prepareAudio(WordVoiceSource.fromText(word))
        .catch((exception) => logHandle(exception, 'Failed to preload next words'))
    }
  }

  async #read(word: string): Promise<LearningWord> {
    const found = await this.#find(word).catch((exception) => {
      logHandle(exception, `"${word}" can not be looked up`)
      return { entry: new DictionaryEntry(word), choices: [] }
    })
    this.#known.set(word, found)
    this.#loading.delete(word)
    return found
  }

  async #find(word: string): Promise<LearningWord> {
    const [entry, set] = await Promise.all([
      this.dictionary.getWordInfo(word),
      this.options.getGlossaryWordOptions(word),
    ])
    if (!isEntryFor(entry, word)) return { entry: new DictionaryEntry(word), choices: [] }
    return { entry, choices: set ? optionChoices(set) : [] }
  }
}
