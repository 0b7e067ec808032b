import { listDictatedWords } from './dictatedWords'

/** What a dictation has come to. */
export interface DictationResult {
  readonly studyMinutes: number
  readonly completedSentences: number
  readonly totalWords: number
  /** Per cent. */
  readonly accuracy: number
  /** Each once, in the order in which they were missed. */
  readonly mistakeWords: readonly string[]
}

/** Counts what the learner writes from the moment the dictation begins. A sentence that is written again counts once. */
export class DictationRun {
  readonly id = crypto.randomUUID()
  readonly #countedIndexes = new Set<number>()
  readonly #mistakeWords = new Set<string>()
  #totalWords = 0
  #correctWords = 0
  #practiceSeconds = 0

  count(index: number, sentence: string, mistakePositions: ReadonlySet<number>, practiceSeconds: number) {
    if (this.#countedIndexes.has(index)) return
    this.#countedIndexes.add(index)
    this.#practiceSeconds += practiceSeconds
    for (const { word, isMistaken } of listDictatedWords(sentence, mistakePositions)) {
      if (!word) continue
      this.#totalWords++
      if (isMistaken) this.#mistakeWords.add(word)
      else this.#correctWords++
    }
  }

  get result(): DictationResult {
    return {
      studyMinutes: Math.floor(this.#practiceSeconds / 60),
      completedSentences: this.#countedIndexes.size,
      totalWords: this.#totalWords,
      accuracy: this.#totalWords > 0 ? Math.floor((this.#correctWords * 100) / this.#totalWords) : 0,
      mistakeWords: [...this.#mistakeWords],
    }
  }
}
