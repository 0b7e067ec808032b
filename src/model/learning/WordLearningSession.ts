import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import type { TextKey } from '#/i18n/AppLocalizations'
import type { GlossaryWordChoice } from '#/model/books/GlossaryWordOptionsRepository'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import type { TypingAttemptEvidence } from '#/model/typing/WordTypingController'
import { SoundEffectPlayer } from '#/model/voice/SoundEffectPlayer'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { answersToLearn } from './applyAnswer'
import { type AnswerMode, chooseAnswerMode } from './chooseAnswerMode'
import { shuffle } from './chooseTodayWords'
import type { TodayLearningWordItem } from './DayTasks'
import { describeSession, type SessionResult } from './describeSession'
import { LearningDay } from './LearningDay'
import { type LearningResult, learningResults } from './LearningStatus'
import { WeeklyCheckins } from './WeeklyCheckins'
import { type LearningWord, WordsAhead } from './WordsAhead'

/** One showing of a word. */
export interface Question {
  /** Another one for each showing. */
  readonly number: number
  readonly task: TodayLearningWordItem
  readonly mode: AnswerMode
  /** The learner has called the word familiar, and has to prove it. */
  readonly isVerification: boolean
  /** Null while it is looked up; without a `dictId` when nobody knows the word, which is then asked bare. */
  readonly entry: DictionaryEntry | null
  /** In the order in which they are shown. */
  readonly choices: readonly GlossaryWordChoice[]
}

interface State {
  /**
   * "judged": an answer is given, and what follows is a moment away. "details": the learner reads about the word. "finished":
   * with the result of the session. "postponed": the day is done, and its figures follow when the backend can be reached.
   * "unreported": it is done, and nobody knows its figures. "empty": there was nothing to learn.
   */
  readonly status:
    | 'loading'
    | 'failed'
    | 'asking'
    | 'judged'
    | 'details'
    | 'finishing'
    | 'finished'
    | 'postponed'
    | 'unreported'
    | 'empty'
  readonly question: Question | null
  /** The answer that was picked, or shown on request. */
  readonly chosen: GlossaryWordChoice | null
  /** Right answers to the word so far. */
  readonly correctCount: number
  readonly result: SessionResult | null
}

interface App {
  readonly day: LearningDay
  readonly checkins: Pick<WeeklyCheckins, 'refresh' | 'state'>
  readonly words: Pick<WordsAhead, 'fetchChoices' | 'get' | 'load' | 'prepare'>
  readonly settings: Pick<StudySettingsService, 'state'>
  readonly sounds: Pick<SoundEffectPlayer, 'playCorrectSound' | 'playWrongSound'>
  readonly clock: Clock
  readonly random: () => number
  /** Tells the learner something in passing. */
  readonly notify: (text: TextKey) => void
}

const { wrong, partly, correct } = learningResults
/** So long the first question waits for answers to choose from. */
const patienceMs = 4000
/** So long a finished day waits for its figures. After that they follow. */
const figuresMs = 1500
/** A second tap of the same finger is no second word. */
const claimPauseMs = 300
const preparedWords = 3

const nameOf = ({ type, word }: TodayLearningWordItem) => `${type} ${word}`

/** Asks the words of the day, one after the other, until all are done. It runs while somebody watches it. */
export class WordLearningSession extends Store<State> {
  static open = (services: Services, notify: App['notify']) => {
    const { get } = services
    return new WordLearningSession({
      day: get(LearningDay),
      checkins: get(WeeklyCheckins),
      words: WordsAhead.open(services),
      settings: get(StudySettingsService),
      sounds: get(SoundEffectPlayer),
      clock: get(Clock),
      random: Math.random,
      notify,
    })
  }

  /** Ends when nobody watches any more; what comes later is dropped. */
  #run = new AbortController()
  #nextStep: Off | undefined
  /** Words that the learner has called familiar, until they are asked again. */
  readonly #claims = new Set<string>()
  #claimedAt = -claimPauseMs
  #shownAt = 0

  constructor(private readonly app: App) {
    super({ status: 'loading', question: null, chosen: null, correctCount: 0, result: null })
  }

  async start() {
    const { day, words, clock } = this.app
    const { signal } = this.#run
    this.update({ status: 'loading' })
    try {
      const isRead = await day.loadTodayWords()
      const { tasks } = day.state
      const choices = words.fetchChoices(tasks.all.map(({ word }) => word))
      const first = tasks.next()
      await Promise.race([choices, clock.wait(patienceMs)])
      if (first) await Promise.race([words.load(first.word), clock.wait(patienceMs)])
      if (signal.aborted) return
      if (tasks.all.length > 0) this.#askNext()
      else this.update({ status: isRead ? 'empty' : 'failed' })
    } catch (exception) {
      logHandle(exception, 'Failed to load today words')
      if (!signal.aborted) this.update({ status: 'failed' })
    }
  }

  /** Whether the answer that was just given may be taken back. */
  get canMarkWrong(): boolean {
    const { status, question, chosen } = this.state
    if (status !== 'details' || question?.task.type !== 'learn') return false
    return question.mode !== 'multipleChoice' || chosen?.correct === true
  }

  answer(result: LearningResult, evidence?: TypingAttemptEvidence) {
    const { status, question } = this.state
    if (status !== 'asking' || !question?.entry) return
    const { task, mode, isVerification } = question
    if (isVerification) {
      this.#claims.delete(nameOf(task))
      const isProven = mode === 'typing' ? evidence?.errorCount === 0 && !evidence.hintUsed : mode === 'multipleChoice'
      if (isProven && result === correct) return void this.#confirmFamiliar(task)
      this.app.notify('Keep learning and try marking it familiar again later.')
    }
    this.#record(task, result)
  }

  /** Picks one of the definitions, by its place. */
  choose(index: number) {
    const { status, question } = this.state
    const chosen = question?.choices[index]
    if (status !== 'asking' || !chosen) return
    this.update({ chosen })
    this.answer(chosen.correct ? correct : wrong)
  }

  /** Who has the answer shown didn't know it. */
  showAnswer() {
    const { status, question } = this.state
    if (status !== 'asking') return
    this.update({ chosen: question?.choices.find((choice) => choice.correct) ?? null })
    this.answer(wrong)
  }

  /** A word was typed to its end. */
  finishTyping(evidence: TypingAttemptEvidence) {
    const { question } = this.state
    const isCopied = question?.task.type === 'learn' && !question.isVerification
    const hasErrors = question?.isVerification && evidence.errorCount > 0
    this.answer(isCopied ? correct : evidence.hintUsed ? wrong : hasErrors ? partly : correct, evidence)
  }

  /** On from the details. */
  goOn() {
    if (this.state.status === 'details') this.#askNext()
  }

  /** The learner only thought to know the word: it is learned from the beginning. */
  markWrong() {
    const { question } = this.state
    if (!question || !this.canMarkWrong) return
    const { task } = question
    this.app.day.mark({ ...task, correctCount: 0 })
    void this.#keep(task, wrong, true)
    this.#askNext()
  }

  /** The learner needs no more lessons for this word. A right answer at its next showing has to prove it. */
  claimFamiliar() {
    const { status, question } = this.state
    const now = this.app.clock.ticks()
    if (status !== 'asking' || !question || question.isVerification || now - this.#claimedAt < claimPauseMs) return
    this.#claimedAt = now
    this.#claims.add(nameOf(question.task))
    this.app.notify('Next time this word appears, answer it correctly to mark it familiar.')
    this.#askNext()
  }

  /** Looks a word up again that couldn't be found. */
  retry() {
    const { status, question } = this.state
    if (status === 'asking' && question) this.#show(question.task, question.isVerification, true)
  }

  protected override watched(): Off {
    this.#run = new AbortController()
    void this.start()
    return () => {
      this.#run.abort()
      this.#nextStep?.()
    }
  }

  #record(task: TodayLearningWordItem, result: LearningResult) {
    const { day, settings, sounds } = this.app
    const isCorrect = result === correct
    const mode = this.state.question?.mode
    const correctCount = task.correctCount + (isCorrect ? 1 : 0)
    const isDone = isCorrect && (task.type === 'review' || correctCount >= answersToLearn)
    void (isCorrect ? sounds.playCorrectSound() : sounds.playWrongSound())

    const isKept = this.#keep(task, result)
    day.mark({ ...task, correctCount, status: isDone ? 'done' : 'todo' })
    this.update({ status: 'judged', correctCount })
    if (!day.state.tasks.next()) return void this.#finish(isKept)
    const isChoice = mode === 'multipleChoice'
    if (mode === 'traditional' || !isCorrect || settings.state.showDetailsAfterCorrect)
      this.#afterwards(isChoice ? (isCorrect ? 300 : 500) : 0, () => this.update({ status: 'details' }))
    else this.#afterwards(isChoice ? 200 : 0, () => this.#askNext())
  }

  /** A word whose answer can't be kept stays to be done. */
  async #keep(task: TodayLearningWordItem, result: LearningResult, shouldClearCorrectCount = false) {
    const { day, clock, notify } = this.app
    const { word, type } = task
    const responseTimeMs = clock.ticks() - this.#shownAt
    const isKept = await day
      .recordLearningResult({ word, type, result, responseTimeMs, shouldClearCorrectCount })
      .catch((exception) => {
        logHandle(exception, 'Failed to record learning result')
        return false
      })
    if (isKept) return
    day.mark(task)
    notify('This answer could not be saved. The word will come again.')
  }

  async #confirmFamiliar(task: TodayLearningWordItem) {
    const { day, sounds, clock, notify } = this.app
    const { signal } = this.#run
    this.update({ status: 'judged' })
    const isKept = await day.markWordAsFamiliar(task.word, task.type, clock.ticks() - this.#shownAt).catch(() => false)
    if (isKept) day.mark({ ...task, status: 'done' })
    if (signal.aborted) return
    notify(isKept ? 'Word mark as familiar.' : 'Could not mark this word as familiar. Please try again.')
    if (isKept) void sounds.playCorrectSound()
    this.#askNext()
  }

  #askNext() {
    const { day, words } = this.app
    const { tasks } = day.state
    const task = tasks.next(this.state.question?.task)
    if (!task) return void this.#finish()
    this.#show(task, this.#claims.has(nameOf(task)))
    void words.prepare(tasks.coming(task, preparedWords))
  }

  #show(task: TodayLearningWordItem, isVerification: boolean, isAnew = false) {
    const { words, settings, clock, random } = this.app
    const number = (this.state.question?.number ?? 0) + 1
    const { correctCount } = task
    const wanted = chooseAnswerMode(
      settings.state.learningMode,
      { type: task.type, correctCount, isVerification },
      random,
    )
    const ask = (word: LearningWord | undefined) => {
      const choices = wanted === 'multipleChoice' ? shuffle(word?.choices ?? [], random) : []
      const canAsk = word?.entry.dictId && (wanted !== 'multipleChoice' || choices.length > 0)
      const mode = canAsk ? wanted : 'traditional'
      const question = { number, task, mode, isVerification, entry: word?.entry ?? null, choices }
      this.#shownAt = clock.ticks()
      this.update({ status: 'asking', question, chosen: null, correctCount })
    }
    const known = isAnew ? undefined : words.get(task.word)
    ask(known)
    if (!known) void words.load(task.word).then((word) => this.state.question?.number === number && ask(word))
  }

  /** @param lastAnswer may turn out not to be kept, and so may one before it: then there is a word left. */
  async #finish(lastAnswer?: Promise<void>) {
    const { day, checkins, clock } = this.app
    const { signal } = this.#run
    this.update({ status: 'finishing' })
    await lastAnswer
    if (day.state.tasks.next()) return signal.aborted ? undefined : this.#askNext()
    const end = day.finishDay().catch((exception) => {
      logHandle(exception, 'The learning session could not be finished')
      return 'missing' as const
    })
    const isLate = clock.wait(figuresMs).then(() => 'later' as const)
    if ((await Promise.race([end, isLate])) === 'later' && !signal.aborted) this.update({ status: 'postponed' })
    const session = await end
    if (typeof session === 'object') await checkins.refresh().catch(() => {}) // the page adds today by itself
    if (signal.aborted) return
    if (typeof session === 'object')
      this.update({
        status: 'finished',
        result: describeSession(session, checkins.state.weeklyCheckedDays, clock.now()),
      })
    else this.update({ status: session === 'later' ? 'postponed' : 'unreported' })
  }

  #afterwards(pauseMs: number, run: () => void) {
    this.#nextStep?.()
    if (pauseMs === 0) run()
    else this.#nextStep = this.app.clock.after(pauseMs, run)
  }
}
