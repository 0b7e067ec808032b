/*
 * Drives a WordLearningSession through whole learning days, with a clock that is moved by hand and
 * notes kept in memory where the repository would be. The day, the settings and the words read
 * ahead are the real classes, so an answer travels from the session through LearningDay into the
 * notes. Opening the page subscribes to the session, which starts it, and a test then answers,
 * moves the clock and compares the state. The notes and the clock outlive a session, so a page
 * opened later finds the progress made before.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import type { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import type { UserWordLearningLog } from '#/data/synced/models/UserWordLearningLog'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { type LearningMode, StudySettingsService } from '#/model/settings/StudySettingsService'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { FakePreferences } from '#/platform/Preferences'
import type { CurrentBook } from './CurrentBook'
import { LearningDay } from './LearningDay'
import { LearningEvents } from './LearningEvents'
import { learningResults } from './LearningStatus'
import type { ChangedSession, UserWordLearningRepository } from './UserWordLearningRepository'
import { applyAnswers, type WordAnswer } from './WordAnswers'
import { WordLearningSession } from './WordLearningSession'
import { WordsAhead } from './WordsAhead'

const { wrong, correct } = learningResults
const dayMs = 24 * 60 * 60 * 1000

/** What the learner has learned, kept in memory. */
class Notes {
  readonly #statuses = new Map<string, UserWordLearningStatus>()
  readonly #logs: UserWordLearningLog[] = []
  readonly #sessions: UserWordLearningCompletionLog[] = []
  /**
   * While set, answers are refused, as by a store without room.
   */
  isFull = false
  /**
   * While unset, a finished day gets 'later' in place of its figures.
   */
  isOnline = true
  readonly userId = 'anna'

  constructor(private readonly clock: FakeClock) {}

  /**
   * An arrow function in a field keeps its notes when it is taken out. Tests rely on this: they
   * save it as a variable, put another in its place and call the saved one bare.
   */
  getAllLearningStatuses = async () => [...this.#statuses.values()]
  knowsProgress = async () => true
  fetchUserWordLearningData = async () => true
  getLatestDays = async () => ({ now: this.clock.now(), answers: this.#logs, sessions: this.#sessions })

  add = async (answer: WordAnswer) => {
    // Refused before anything changes, so neither a status nor a log is left behind by an answer
    // that was not kept.
    if (this.isFull) return false
    const { statuses, logs } = applyAnswers(this.#statuses, [answer])
    for (const [word, status] of statuses) this.#statuses.set(word, status)
    this.#logs.push(...logs)
    return true
  }

  finishCompletionLog = async (bookId: string): Promise<ChangedSession> => {
    if (!this.isOnline) return 'later'
    const time = new Date(this.clock.now()).toISOString()
    const ended = { startTime: time, endTime: time, createdAt: time, status: 'DONE' }
    // The figures are fixed and don't depend on the answers given: a day with quite another word
    // still reports "cat" with 2 errors. The duration lies just above one minute and is shown as 2
    // minutes.
    const results = { learningDuration: 61_000, content: '[{"word":"cat","type":"learn","errors":2}]' }
    const session = { id: time, userId: 'anna', userGlossaryBookId: bookId, ...ended, ...results }
    this.#sessions.push(session)
    return session
  }
}

const choicesOf = (word: string) =>
  [word, 'other'].map((name) => ({ word: name, definition: `what a ${name} is`, correct: name === word }))

/** An app with a book of these words. Nobody knows the word "Anna". */
async function open(words: readonly string[], learningMode: LearningMode, start = new Date(2027, 2, 26, 9)) {
  const clock = new FakeClock(start.getTime())
  const notes = new Notes(clock)
  // Notes has just the methods that are needed here, and the cast hides this from the type
  // checker. A further call on the repository fails when the tests run, not when they are
  // compiled.
  const repository = notes as unknown as UserWordLearningRepository
  const settings = new StudySettingsService(new FakePreferences(), clock)
  settings.change({ learningMode })
  const book = UserGlossaryBook.create({ userId: 'anna', glossaryBookId: 'b', isDefault: true, type: 'user' }, clock)
  const bookWords = words.map((word, at) => ({ id: word, word, addTime: String(at) }))
  const random = () => 0.999 // leaves every order as it is
  const day = new LearningDay({
    books: {
      loadCurrentGlossaryBook: async () => book,
      getWords: async () => bookWords,
      refreshWords: async () => {},
    } as unknown as CurrentBook,
    ownBooks: { findWords: async () => new Set(), fetchMissingWords: async () => false },
    repository,
    answers: notes,
    settings,
    finishedDays: {
      // Looked up at the moment of the call, so a test can still replace finishCompletionLog after
      // the app was opened.
      finish: (id) => notes.finishCompletionLog(id),
      report: async () => true,
      getWaiting: async () => [],
    },
    reminder: { skipDay: async () => {} },
    events: new LearningEvents(),
    clock,
    random,
    getWordFrequencies: async () => new Map(),
  })
  const dictionary = {
    // For "Anna" WordsAhead refuses this entry and puts a bare one without choices in its place.
    // The session then asks in the 'traditional' way, whatever the learning mode is.
    getWordInfo: async (word: string) => new DictionaryEntry(word, { dictId: word === 'Anna' ? '' : word }),
  }
  const options = {
    fetchGlossaryWordOptionsByWords: async () => true,
    getGlossaryWordOptions: async (word: string) => {
      return { id: word, word, lang: 'all', options: JSON.stringify(choicesOf(word)), createdAt: '', updatedAt: '' }
    },
  }
  const heard: string[] = []
  const fetched: string[] = []
  const sounds = { playCorrectSound: async () => {}, playWrongSound: async () => {} }

  /** Opens the page. */
  async function learn() {
    await day.refreshData()
    const cards = new WordsAhead(dictionary, options, {
      // push returns the new length, so this notes the word and answers true in one expression.
      prepareAudio: async ({ content }) => fetched.push(content) > 0,
    })
    const notify = (text: string) => void heard.push(text)
    // No day is checked here, so a checked day in a result has been added by the session's own
    // description.
    const checkins = { refresh: async () => {}, state: { weeklyCheckedDays: [] } }
    const session = new WordLearningSession({ day, checkins, words: cards, settings, sounds, clock, random, notify })
    // The first subscriber sets the session going, and closing aborts its run and drops a step
    // that is still waiting.
    const close = session.subscribe(() => {})
    onTestFinished(close)
    // Polls in real time, every millisecond, because promises settle without the fake clock
    // moving.
    const reach = (status: string) =>
      vi.waitFor(() => expect(session.state.status).toBe(status), { interval: 1 }) as Promise<void>
    // Waits for the end of loading and not for 'asking', since a day may also turn out empty or
    // failed.
    await vi.waitFor(() => expect(session.state.status).not.toBe('loading'), { interval: 1 })
    return { session, reach, close }
  }
  return { clock, notes, settings, day, learn, heard, fetched }
}

const shown = ({ state: { question } }: WordLearningSession) => `${question?.task.word} ${question?.mode}`

/** Gives an answer in whatever way it is asked for. */
function answer(session: WordLearningSession, isKnown: boolean) {
  // Without a question the mode is undefined and the last branch is taken, where the session
  // ignores the answer. When typing, an answer that is not known counts as wrong just for a review
  // or a proof: a new word is copied from sight, and finishTyping takes it as correct even with a
  // hint.
  const { mode, choices, task } = session.state.question ?? { choices: [] }
  if (mode === 'multipleChoice') session.choose(choices.findIndex((choice) => choice.correct === isKnown))
  else if (mode === 'typing')
    session.finishTyping({ wordIndex: 0, word: task?.word ?? '', errorCount: 0, hintUsed: !isKnown })
  else session.answer(isKnown ? correct : wrong)
}

test('new words come round until each is known three times, and return when they are due', async () => {
  // The clocks go forward on the third day.
  const { clock, learn, day } = await open(['cat', 'dog'], 'normal')
  const asked: string[][] = []
  for (let date = 0; date < 9; date++) {
    const { session, close } = await learn()
    const today: string[] = []
    while (session.state.status === 'asking') {
      today.push(shown(session))
      answer(session, true)
      // Longer than the 200 ms a right choice stays in sight, and shorter than the 1500 ms after
      // which a finished day is postponed.
      await clock.advance(500)
      // Needed after a 'traditional' answer, which stops at the details. After a right choice the
      // next word is already asked, and this does nothing.
      session.goOn()
      await vi.waitFor(() => expect(session.state.status).not.toBe('finishing'), { interval: 1 })
    }
    expect(session.state.status).toBe(today.length > 0 ? 'finished' : 'empty')
    asked.push(today)
    close()
    await clock.advance(dayMs)
  }
  const first = ['traditional', 'multipleChoice', 'multipleChoice'].flatMap((mode) => [`cat ${mode}`, `dog ${mode}`])
  const review = ['cat multipleChoice', 'dog multipleChoice']
  // Both words are learned on the first day, reviewed on the second, and due again six days later,
  // on the eighth. One right answer is enough for a review.
  expect(asked).toEqual([first, review, [], [], [], [], [], review, []])
  expect(day.state.bookLearningStats.reviewingCount).toBe(2)
})

test.each([
  ['what was known is shown to be so', 'normal', true, 'details', 'cat'],
  ['what was not known is explained', 'normal', false, 'details', 'cat'],
  ['a typed word gives way to the next one', 'typing', true, 'asking', 'dog'],
] as const)('%s', async (_, mode, isKnown, status, word) => {
  const { learn } = await open(['cat', 'dog'], mode)
  const { session } = await learn()
  answer(session, isKnown)
  expect(session.state).toMatchObject({ status, question: { task: { word } } })
})

test('the coming words are there with their sounds before they are asked', async () => {
  const { learn, fetched } = await open(['ant', 'bee', 'cat', 'dog', 'eel'], 'typing')
  const { session } = await learn()
  // Three words ahead are read, without the one being asked.
  await vi.waitFor(() => expect(fetched).toEqual(['bee', 'cat', 'dog']), { interval: 1 })
  answer(session, true)
  expect(session.state.question?.entry?.dictId).toBe('bee')
  // The second round asks for "cat" and "dog" again before "eel", so the whole list is not
  // compared.
  await vi.waitFor(() => expect(fetched).toContain('eel'), { interval: 1 })
})

test('a choice stays in sight for a moment, a wrong one until the learner goes on', async () => {
  const { clock, learn, settings } = await open(['cat', 'dog'], 'normal')
  const { session } = await learn()
  // The first showing of both words is 'traditional' and leads to the details, hence goOn after
  // each answer.
  for (let word = 0; word < 2; word++) {
    answer(session, true)
    session.goOn()
  }
  expect(shown(session)).toBe('cat multipleChoice')
  answer(session, true)
  answer(session, false) // too late
  await clock.advance(199)
  expect([session.state.status, session.state.chosen?.word]).toEqual(['judged', 'cat'])
  await clock.advance(1)
  expect(shown(session)).toBe('dog multipleChoice')
  session.showAnswer()
  await clock.advance(500)
  expect([session.state.status, session.state.chosen?.word, session.canMarkWrong]).toEqual(['details', 'dog', true])
  session.goOn()
  settings.change({ showDetailsAfterCorrect: true })
  answer(session, true)
  await clock.advance(300)
  expect(session.state.status).toBe('details')
})

test('who only thought to know a word learns it from the beginning', async () => {
  const { learn, day, settings } = await open(['cat', 'dog'], 'typing')
  settings.change({ showDetailsAfterCorrect: true })
  const { session } = await learn()
  // Two rounds for both words: "cat" and "dog" then have two right answers each, and the next one
  // completes "cat".
  for (let time = 0; time < 4; time++) {
    answer(session, true)
    session.goOn()
  }
  answer(session, true)
  expect(day.state.tasks.progress.completedLearn).toBe(1)
  session.markWrong()
  expect(day.state.tasks.progress.completedLearn).toBe(0)
  // This completes "dog", so "cat" is the one word left, with its count back at 0.
  answer(session, true)
  session.goOn()
  expect(session.state).toMatchObject({ correctCount: 0, question: { task: { word: 'cat' } } })
})

test('a word that is finished while the day is chosen anew is not asked again', async () => {
  const { learn, day, notes } = await open(['cat', 'dog'], 'typing')
  const { session } = await learn()
  for (let time = 0; time < 4; time++) answer(session, true)
  const read = notes.getAllLearningStatuses
  notes.getAllLearningStatuses = () => {
    // Puts the real method back first, so that the answer is given once, in the middle of the
    // reading.
    notes.getAllLearningStatuses = read
    answer(session, true)
    return read()
  }
  await day.loadTodayWords()
  expect(day.state.tasks.all.map(({ word, status }) => [word, status])).toEqual([
    ['cat', 'done'],
    ['dog', 'todo'],
  ])
})

test('a word called familiar is proved by a clean answer, and goes on being learned without one', async () => {
  const { clock, learn, heard, notes } = await open(['cat', 'dog'], 'typing')
  const { session, reach } = await learn()
  session.claimFamiliar()
  session.claimFamiliar() // the second half of a double tap
  expect(shown(session)).toBe('dog typing')
  // Exactly the pause between two claims, which is enough: a claim is ignored below 300 ms.
  await clock.advance(300)
  session.claimFamiliar()
  expect(session.state.question).toMatchObject({ task: { word: 'cat' }, isVerification: true })
  // One error without a hint is 'partly', which proves nothing. The claim is dropped, and "cat"
  // later returns as an ordinary question.
  session.finishTyping({ wordIndex: 0, word: 'cat', errorCount: 1, hintUsed: false })
  session.goOn()
  expect(session.state.question).toMatchObject({ task: { word: 'dog' }, isVerification: true })
  session.finishTyping({ wordIndex: 0, word: 'dog', errorCount: 0, hintUsed: false })
  await reach('asking')
  expect(session.state.question).toMatchObject({ task: { word: 'cat' }, isVerification: false })
  // The first two messages belong to the two claims that counted; the double tap added none.
  expect(heard.slice(2)).toEqual(['Keep learning and try marking it familiar again later.', 'Word mark as familiar.'])
  expect((await notes.getAllLearningStatuses()).map(({ word, learningStatus }) => [word, learningStatus])).toEqual([
    ['cat', 'unseen'],
    ['dog', 'familiar'],
  ])
})

test('a word that nobody knows is asked bare, and the day can be finished', async () => {
  const { learn } = await open(['Anna'], 'typing')
  const { session, reach } = await learn()
  for (let time = 0; time < 3; time++) {
    expect(shown(session)).toBe('Anna traditional')
    session.answer(correct)
    session.goOn()
    await reach(time < 2 ? 'asking' : 'finished')
  }
  expect(session.state.result).toMatchObject({ minutes: 2, words: [{ word: 'cat', errors: 2 }] })
  // The app opens on 26 March 2027, a Friday, which is day 5.
  expect([...(session.state.result?.checkedDays ?? [])]).toEqual([5])
})

test('a day that is done ends at once on a slow network, and its figures follow', async () => {
  const { clock, learn, notes } = await open(['cat'], 'typing')
  const { session, reach } = await learn()
  const finish = notes.finishCompletionLog
  notes.finishCompletionLog = async (bookId) => {
    await clock.wait(6000)
    return finish(bookId)
  }
  for (let time = 0; time < 3; time++) answer(session, true)
  await reach('finishing')
  // The figures take 6000 ms: after 1500 the day is postponed, and the remaining 4500 bring the
  // result.
  await clock.advance(1500)
  await reach('postponed')
  await clock.advance(4500)
  await reach('finished')
})

test('an answer that can not be kept brings its word back, and a day without a network ends all the same', async () => {
  const { clock, learn, notes, heard } = await open(['cat'], 'typing')
  const { session, reach } = await learn()
  for (let time = 0; time < 2; time++) answer(session, true)
  // Lets the first two answers reach the notes before these are full, so that just the third is
  // refused.
  await clock.advance(0)
  notes.isFull = true
  answer(session, true)
  await reach('asking')
  expect(heard).toEqual(['This answer could not be saved. The word will come again.'])
  notes.isFull = false
  notes.isOnline = false
  // One answer is enough, because the word came back with the two right answers it had before.
  answer(session, true)
  await reach('postponed')
})

test('progress that cannot be read is no day without words', async () => {
  const { learn, notes } = await open(['cat'], 'typing')
  const read = notes.getAllLearningStatuses
  notes.getAllLearningStatuses = async () => undefined as never
  const { session, reach } = await learn()
  expect(session.state.status).toBe('failed')
  notes.getAllLearningStatuses = read
  // The page is still open, so the same run can start again without a new subscription.
  void session.start()
  await reach('asking')
})
