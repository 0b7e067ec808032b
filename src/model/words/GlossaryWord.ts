import { formatDate } from '#/base/dates/formatDate'

/** A word in a word book. */
export interface GlossaryWord {
  readonly id: string
  readonly word: string
  /** By which the words of a book are sorted: "2027-01-01 08:30:00.000" here, or as the book's backend writes it, in UTC. */
  readonly addTime: string
  /** How far the learner is with it; absent before the first lesson. */
  readonly status?: { readonly learningStatus: string }
}

const formatTime = (time: Date) => `${formatDate(time)}.${String(time.getMilliseconds()).padStart(3, '0')}`

export const GlossaryWord = {
  /** A word that is being added. */
  create: (word: string, clock: { now(): number }): GlossaryWord => ({
    id: '',
    word,
    addTime: formatTime(new Date(clock.now())),
  }),

  getLearningStatus: ({ status }: GlossaryWord): string => status?.learningStatus ?? 'unseen',

  /** Whether two lists mean the same word by it, whatever they know of it. */
  equals: (one: GlossaryWord, other: GlossaryWord): boolean => one.word === other.word && one.addTime === other.addTime,
}
