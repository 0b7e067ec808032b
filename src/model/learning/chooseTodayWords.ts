import { startOfDay } from '#/base/dates/calendar'
import type { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import type { WordDisplayOrder, WordFetchOrder } from '#/model/settings/StudySettingsService'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import type { TodayLearningWordItem } from './DayTasks'
import { inFetchOrder } from './inFetchOrder'
import { isDue, learningResults, learningTypes, type TaskType } from './LearningStatus'
import type { AnswerNote } from './WordAnswers'

/** What is known of the learner's day with a book. */
export interface DayNotes {
  readonly now: number
  readonly words: readonly Pick<GlossaryWord, 'word' | 'addTime'>[]
  readonly statuses: ReadonlyMap<string, UserWordLearningStatus>
  /** Today's answers, the first ones first. */
  readonly logs: readonly AnswerNote[]
  /** Today's as well, and one that went on past midnight. With two phones an earlier one may have stayed open. */
  readonly sessions: readonly UserWordLearningCompletionLog[]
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

function chooseReviews({ now, words, statuses, logs }: DayNotes, plan: DayPlan): Item[] {
  const inBook = new Set(words.map(({ word }) => word))
  const reviewed = new Map(
    logs.filter((log) => log.learningType === learningTypes.review).map((log) => [log.word, log.learningResult]),
  )
  // Only the last answer counts: a word that wasn't quite known comes again, though its next date lies ahead.
  const isKnown = (word: string) => reviewed.get(word) === learningResults.correct
  const done = [...reviewed.keys()].filter(isKnown)
  const isReviewing = (word: string) => statuses.get(word)?.learningStatus === 'reviewing'
  const missed = [...reviewed.keys()].filter((word) => !isKnown(word) && isReviewing(word) && inBook.has(word))
  const due = [...statuses.values()]
    .filter((status) => status.learningStatus === 'reviewing' && isDue(status, now))
    .filter(({ word }) => inBook.has(word) && !reviewed.has(word))
    .toSorted((one, other) => Date.parse(one.nextReviewAt ?? '') - Date.parse(other.nextReviewAt ?? ''))
    .map(({ word }) => word)
  const rest = Math.max(plan.reviews - done.length, 0)
  return [
    ...items(done.filter((word) => inBook.has(word)).slice(0, plan.reviews), 'review', 'done'),
    ...items([...missed, ...due].slice(0, rest), 'review', 'todo'),
  ]
}

/**
 * The words of the day in the order in which they are asked, done ones included. None when the day is finished: the learner
 * may then ask for more, which opens another session.
 */
export function chooseTodayWords(day: DayNotes, plan: DayPlan): readonly TodayLearningWordItem[] {
  const session = day.sessions.at(-1)
  const isOfToday = session !== undefined && Date.parse(session.createdAt) >= startOfDay(day.now)
  if (isOfToday && session.status !== 'IN_PROGRESS') return []
  // What was learned past midnight, to finish the day before, belongs to that day.
  const start = isOfToday
    ? Date.parse(session.startTime ?? session.createdAt)
    : Date.parse(session?.endTime ?? '') + 1 || 0
  const current = { ...day, logs: day.logs.filter(({ learningAt }) => Date.parse(learningAt) >= start) }
  const reviews = chooseReviews(current, plan)
  const newWords = chooseNewWords(current, plan)
  const parts =
    plan.displayOrder === 'mixed'
      ? [shuffle([...newWords, ...reviews], plan.random)]
      : [shuffle(reviews, plan.random), shuffle(newWords, plan.random)]
  const ordered = (plan.displayOrder === 'learnFirst' ? parts.toReversed() : parts).flat()
  return ordered.map((task) => ({ ...task, correctCount: day.statuses.get(task.word)?.correctCount ?? 0 }))
}
