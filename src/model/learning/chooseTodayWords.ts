import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import type { WordDisplayOrder, WordFetchOrder } from '#/model/settings/StudySettingsService'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { answersToLearn } from './applyAnswer'
import type { CurrentSession } from './currentSession'
import type { TodayLearningWordItem } from './DayTasks'
import { inFetchOrder } from './inFetchOrder'
import { isDue, learningResults, learningTypes, type TaskType } from './LearningStatus'
import type { AnswerNote } from './WordAnswers'

/** What is known of the learner's day with a book. */
export interface DayNotes {
  readonly session: CurrentSession
  readonly words: readonly Pick<GlossaryWord, 'word' | 'addTime'>[]
  /** Those in the learner's other books: they are reviewed, too, whichever book is learned. */
  readonly otherWords: ReadonlySet<string>
  readonly statuses: ReadonlyMap<string, UserWordLearningStatus>
  /** The latest answers, the first ones first. */
  readonly logs: readonly AnswerNote[]
}

export interface DayPlan {
  readonly newWords: number
  readonly reviews: number
  readonly fetchOrder: WordFetchOrder
  readonly displayOrder: WordDisplayOrder
  /** How common the words are, by the words in lower case. */
  readonly frequencies: ReadonlyMap<string, number>
  /** Between 0 and 1. */
  readonly random: () => number
}

export function shuffle<Item>(items: readonly Item[], random: () => number): Item[] {
  const mixed = [...items]
  for (let last = mixed.length - 1; last > 0; last--) {
    const at = Math.floor(random() * (last + 1))
    ;[mixed[last], mixed[at]] = [mixed[at] as Item, mixed[last] as Item]
  }
  return mixed
}

type Item = Omit<TodayLearningWordItem, 'correctCount'>

const items = (words: Iterable<string>, type: TaskType, status: Item['status']): Item[] =>
  [...words].map((word) => ({ word, type, status }))

function chooseNewWords({ words, statuses, logs }: DayNotes, plan: DayPlan): Item[] {
  const isUnseen = (word: string) => (statuses.get(word)?.learningStatus ?? 'unseen') === 'unseen'
  const started = new Set(logs.filter((log) => log.learningType === learningTypes.learn).map(({ word }) => word))
  const inBook = new Set(words.map(({ word }) => word))
  const done = [...started].filter((word) => !isUnseen(word))
  const rest = Math.max(plan.newWords - done.length, 0)

  // First what was begun today, then what was begun before, and only then what the learner has never seen.
  const open = words.filter(({ word }) => isUnseen(word))
  const begunToday = open.filter(({ word }) => started.has(word))
  const begunBefore = open.filter(({ word }) => !started.has(word) && statuses.has(word))
  const untouched = open.filter(({ word }) => !started.has(word) && !statuses.has(word))
  const sort = (pool: typeof words) =>
    inFetchOrder(pool, plan.fetchOrder, plan.frequencies, (mixed) => shuffle(mixed, plan.random))
  const isByFrequency = plan.fetchOrder === 'frequency'
  const begun = isByFrequency ? [...sort(begunToday), ...sort(begunBefore)] : [...begunToday, ...begunBefore]
  const next = [...begun, ...sort(untouched)].slice(0, rest)
  return [
    ...items(done.filter((word) => inBook.has(word)).slice(0, plan.newWords), 'learn', 'done'),
    ...items(new Set(next.map(({ word }) => word)), 'learn', 'todo'),
  ]
}

/** A word that was forgotten, in a review or while it was learned, and hasn't been known for long enough since. */
const isForgotten = ({ intervalDays, consecutiveCorrect }: UserWordLearningStatus) =>
  intervalDays <= 1 && consecutiveCorrect < answersToLearn

function chooseReviews({ session, words, otherWords, statuses, logs }: DayNotes, plan: DayPlan): Item[] {
  const inBook = new Set(words.map(({ word }) => word))
  const reviewed = new Map(
    logs.filter((log) => log.learningType === learningTypes.review).map((log) => [log.word, log.learningResult]),
  )
  // Only the last answer counts: a word that wasn't quite known comes again, though its next date lies ahead.
  const isKnown = (word: string) => reviewed.get(word) === learningResults.correct
  const done = [...reviewed.keys()].filter(isKnown)
  const waiting = [...statuses.values()].filter(
    ({ word, learningStatus }) => learningStatus === 'reviewing' && (inBook.has(word) || otherWords.has(word)),
  )
  const missed = waiting.filter(({ word }) => reviewed.has(word) && !isKnown(word))
  // What is learned now comes before other books, and what was forgotten before all else that is due.
  const rank = (status: UserWordLearningStatus) => (inBook.has(status.word) ? 0 : 2) + (isForgotten(status) ? 0 : 1)
  const due = waiting
    .filter((status) => isDue(status, session.day) && !reviewed.has(status.word))
    .toSorted(
      (one, other) =>
        rank(one) - rank(other) || Date.parse(one.nextReviewAt ?? '') - Date.parse(other.nextReviewAt ?? ''),
    )
  const rest = Math.max(plan.reviews - done.length, 0)
  const next = [...missed, ...due].slice(0, rest).map(({ word }) => word)
  return [...items(done.slice(0, plan.reviews), 'review', 'done'), ...items(next, 'review', 'todo')]
}

/**
 * The words of the day in the order in which they are asked, done ones included. None when the day is finished: the learner
 * may then ask for more, which opens another session. That one brings reviews as long as any are due.
 */
export function chooseTodayWords(day: DayNotes, plan: DayPlan): readonly TodayLearningWordItem[] {
  const { start, kind } = day.session
  if (kind === 'done') return []
  const current = { ...day, logs: day.logs.filter(({ learningAt }) => Date.parse(learningAt) >= start) }
  const reviews = chooseReviews(current, plan)
  const hasNewWords = current.logs.some(({ learningType }) => learningType === learningTypes.learn)
  const newWords = kind === 'first' || reviews.length === 0 || hasNewWords ? chooseNewWords(current, plan) : []
  const parts =
    plan.displayOrder === 'mixed'
      ? [shuffle([...newWords, ...reviews], plan.random)]
      : [shuffle(reviews, plan.random), shuffle(newWords, plan.random)]
  const ordered = (plan.displayOrder === 'learnFirst' ? parts.toReversed() : parts).flat()
  return ordered.map((task) => ({ ...task, correctCount: day.statuses.get(task.word)?.correctCount ?? 0 }))
}
