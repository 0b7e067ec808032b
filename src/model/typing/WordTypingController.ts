import type { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import { type Off, Store } from '#/base/Store'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { PracticeTimer } from './PracticeTimer'
import type { TypingHideStrategy } from './TypingHideStrategy'
import { type InputHandleResult, nothingTyped, TypingInputHandler } from './TypingInputHandler'
import { TypingStatistics } from './TypingStatistics'

/** How the learner has fared with one word so far. */
export interface TypingAttemptEvidence {
  readonly wordIndex: number
  readonly word: string
  /** Wrong letters, those that were typed again among them. */
  readonly errorCount: number
  readonly hintUsed: boolean
}

/** What is typed, and what its host wants to hear of it. */
export interface TypingRun {
  /** Words or sentences, at least one. */
  readonly words: readonly string[]
  readonly initialIndex?: number
  /** Entries that the host has already, in the order of the words; the others are looked up. */
  readonly entries?: readonly DictionaryEntry[]
  readonly hideStrategy?: TypingHideStrategy
  /** The last word is finished. */
  readonly onComplete?: () => void
  readonly onWordComplete?: (evidence: TypingAttemptEvidence, statistics: TypingStatistics) => void
  /** At every wrong letter, and when the hidden letters are shown for the first time. */
  readonly onAttemptEvidence?: (evidence: TypingAttemptEvidence) => void
  /** Another word has come into sight. */
  readonly onIndexChanged?: (index: number) => void
  /** Three wrong letters in a row, while letters are hidden. */
  readonly onConsecutiveErrors?: (longPressHintEnabled: boolean) => void
}

interface Surroundings {
  readonly clock: Clock
  readonly words: { getWordInfo(word: string): Promise<DictionaryEntry> }
  readonly sounds: {
    playKeySound(): void
    playWordChangeSound(): void
    /** Ends with the sound. */
    playErrorSound(): Promise<void>
  }
  /** Speaks the words; without it they are silent. */
  readonly voice?: { speak(word: string): void; preload(words: readonly string[]): void | Promise<void> }
}

interface State {
  /** "ending": the last word is finished, and stays in sight for a moment. */
  readonly status: 'ready' | 'running' | 'ending' | 'completed'
  readonly currentIndex: number
  /** The judge's word on what is typed of the current word. */
  readonly input: InputHandleResult
  /** The word that was finished last, as its card shows it on its way out. */
  readonly finished: { readonly index: number; readonly input: InputHandleResult } | null
  /** For phonetics and meanings, by the index of the word. */
  readonly entries: ReadonlyMap<number, DictionaryEntry>
  readonly statistics: TypingStatistics
  /** The learner looks at the hidden letters of the current word. */
  readonly isHintShown: boolean
  /** Another number shakes the card. */
  readonly shakes: number
}

const completionDelayMs = 100
const endDelayMs = 500
const autoPauseMs = 15_000
const preloadedWords = 5

/** One pass over a list of words: the learner types them letter by letter. It rests while nobody watches it. */
export class WordTypingController extends Store<State> {
  readonly #timer: PracticeTimer
  readonly #mistakeCharPositions = new Set<number>()
  readonly #hintWordIndices = new Set<number>()
  #errorCount = 0
  #consecutiveErrors = 0
  /** The step that a finished word waits for. It belongs to that word: another one calls it off. */
  #nextStep: Off | undefined
  #autoPause: Off | undefined

  constructor(
    private readonly run: TypingRun,
    private readonly surroundings: Surroundings,
  ) {
    const last = run.words.length - 1
    super({
      status: 'ready',
      currentIndex: Math.min(Math.max(run.initialIndex ?? 0, 0), last),
      input: nothingTyped,
      finished: null,
      entries: new Map(run.entries?.entries()),
      statistics: new TypingStatistics(surroundings.clock.now()),
      isHintShown: false,
      shakes: 0,
    })
    this.#timer = new PracticeTimer(surroundings.clock)
  }

  get words(): readonly string[] {
    return this.run.words
  }

  get hideStrategy(): TypingHideStrategy | undefined {
    return this.run.hideStrategy
  }

  /** Whether the words are said when they come into sight. */
  get isSpoken(): boolean {
    return this.surroundings.voice !== undefined
  }

  /** Where letters were wrong at any time of the run, also when they are mended. */
  get mistakeCharPositions(): ReadonlySet<number> {
    return this.#mistakeCharPositions
  }

  get currentWord(): string {
    return this.words[this.state.currentIndex] ?? ''
  }

  /** The figures of this very moment. */
  getStatistics(): TypingStatistics {
    this.#count(0, 0)
    return this.state.statistics
  }

  start() {
    if (this.state.status !== 'ready') return
    this.update({ status: 'running' })
    this.#keepTime()
    this.surroundings.voice?.speak(this.currentWord)
  }

  /** From the first word on, with new figures. */
  reset() {
    this.#stop()
    this.#timer.reset()
    this.#hintWordIndices.clear()
    this.#mistakeCharPositions.clear()
    this.update({ status: 'ready', finished: null, statistics: new TypingStatistics(this.surroundings.clock.now()) })
    this.#show(0)
  }

  /** Follows the text that the learner makes out of the one that is shown. */
  onInputChanged(text: string) {
    if (this.state.status === 'ready') this.start()
    if (this.state.status !== 'running') return
    this.#keepTime()

    const before = this.state.input
    const input = TypingInputHandler.handleInput(text, before.displayText, this.currentWord)
    const isKeyPress = input.acceptedLetters > before.acceptedLetters
    const mistakes = input.characterStatuses.flatMap((status, at) =>
      status === 'incorrect' && at >= before.displayText.length ? at : [],
    )
    this.update({ input })
    if (mistakes.length > 0) this.#countMistakes(mistakes)
    else if (isKeyPress) {
      this.#count(1, 1)
      this.#consecutiveErrors = 0
      this.surroundings.sounds.playKeySound()
    } else if (input.isRejected) {
      this.update({ shakes: this.state.shakes + 1 })
      void this.surroundings.sounds.playErrorSound()
    }

    if (input.isComplete && !before.isComplete) this.#afterwards(completionDelayMs, () => this.#completeCurrentWord())
    else if (!input.isComplete) this.#nextStep?.()
  }

  /** The learner has turned to another card. What was typed on this one is gone. */
  onPageChanged(index: number) {
    if (this.state.status === 'ending' || this.state.status === 'completed') return
    this.#show(index)
    this.run.onIndexChanged?.(index)
  }

  /** Whether a long press shows the hidden letters. */
  get canShowHint(): boolean {
    const { hideStrategy } = this.run
    return Boolean(hideStrategy?.isHidingActive && hideStrategy.longPressHintEnabled)
  }

  /** Shows the hidden letters of the current word, or hides them again. */
  toggleHint() {
    const { currentIndex, isHintShown, status } = this.state
    if (!this.canShowHint || status === 'completed') return
    this.update({ isHintShown: !isHintShown })
    if (this.#hintWordIndices.has(currentIndex)) return
    this.#hintWordIndices.add(currentIndex)
    this.run.onAttemptEvidence?.(this.#evidence)
  }

  protected override watched(): Off {
    void this.#loadEntries()
    const stopTicking = this.surroundings.clock.every(1000, () => this.#count(0, 0))
    return () => {
      stopTicking()
      this.#stop()
    }
  }

  get #evidence(): TypingAttemptEvidence {
    const { currentIndex } = this.state
    return {
      wordIndex: currentIndex,
      word: this.currentWord,
      errorCount: this.#errorCount,
      hintUsed: this.#hintWordIndices.has(currentIndex),
    }
  }

  #countMistakes(positions: readonly number[]) {
    const { hideStrategy, onAttemptEvidence, onConsecutiveErrors } = this.run
    const { sounds, voice } = this.surroundings
    this.#count(1, 0)
    this.#errorCount += positions.length
    this.#consecutiveErrors += positions.length
    for (const position of positions) this.#mistakeCharPositions.add(position)
    this.update({ shakes: this.state.shakes + 1 })
    onAttemptEvidence?.(this.#evidence)

    const word = this.state.currentIndex
    void sounds.playErrorSound().then(() => {
      if (this.state.status === 'running' && this.state.currentIndex === word) voice?.speak(this.currentWord)
    })
    if (this.#consecutiveErrors >= 3 && hideStrategy?.isHidingActive) {
      this.#consecutiveErrors = 0
      onConsecutiveErrors?.(hideStrategy.longPressHintEnabled)
    }
  }

  #completeCurrentWord() {
    const { currentIndex, input } = this.state
    this.update({ finished: { index: currentIndex, input } })
    const isLast = currentIndex === this.words.length - 1
    if (isLast) {
      this.#stop()
      this.update({ status: 'ending' })
    }
    this.run.onWordComplete?.(this.#evidence, this.getStatistics())
    this.surroundings.sounds.playWordChangeSound()
    if (!isLast) return this.onPageChanged(currentIndex + 1)
    this.#afterwards(endDelayMs, () => {
      this.update({ status: 'completed' })
      this.run.onComplete?.()
    })
  }

  #show(index: number) {
    this.#nextStep?.()
    this.#errorCount = 0
    this.#consecutiveErrors = 0
    this.update({ currentIndex: index, input: nothingTyped, isHintShown: false })
    void this.#loadEntries()
    if (this.state.status === 'running') this.surroundings.voice?.speak(this.currentWord)
  }

  /** Those of the card in sight and of the one that comes next. */
  async #loadEntries() {
    const { currentIndex } = this.state
    void this.surroundings.voice?.preload(this.words.slice(currentIndex + 1, currentIndex + 1 + preloadedWords))
    for (const index of [currentIndex, currentIndex + 1]) {
      const word = this.words[index]
      if (word === undefined || this.state.entries.has(index)) continue
      try {
        const entry = await this.surroundings.words.getWordInfo(word)
        this.update({ entries: new Map(this.state.entries).set(index, entry) })
      } catch (exception) {
        logHandle(exception, `The entry of "${word}" could not be read`)
      }
    }
  }

  /** The clock runs while the learner types, and stands still 15 seconds after the last key. */
  #keepTime() {
    this.#timer.start()
    this.#autoPause?.()
    this.#autoPause = this.surroundings.clock.after(autoPauseMs, () => this.#timer.pause())
  }

  #stop() {
    this.#nextStep?.()
    this.#autoPause?.()
    this.#timer.pause()
  }

  #afterwards(pauseMs: number, run: () => void) {
    this.#nextStep?.()
    this.#nextStep = this.surroundings.clock.after(pauseMs, run)
  }

  #count(keyPresses: number, correctCharacters: number) {
    const { statistics } = this.state
    const { seconds } = this.#timer
    if (keyPresses === 0 && seconds === statistics.practiceTimeInSeconds) return
    this.update({
      statistics: new TypingStatistics(
        statistics.sessionStartTime,
        seconds,
        statistics.totalKeyPresses + keyPresses,
        statistics.correctCharacters + correctCharacters,
      ),
    })
  }
}
