import { formatDate } from '#/base/dates/formatDate'
import { type JsonObject, readText, readTextForm } from '#/base/json'
import type { Word } from './Word'

/** A word in a word book. */
export interface GlossaryWord {
  readonly id: string
  readonly word: string
  /** Local time as a text by which a list can be sorted, such as "2027-01-01 08:30:00.000". */
  readonly addTime: string
  /** What the dictionary says of it, once somebody has looked. */
  readonly wordInfo?: Word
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

  fromJson(json: JsonObject, clock: { now(): number }): GlossaryWord {
    const word = GlossaryWord.create(readText(json, 'word') ?? '', clock)
    return { ...word, id: readTextForm(json, 'id') ?? '', addTime: readText(json, 'addTime') ?? word.addTime }
  },

  getLearningStatus: ({ status }: GlossaryWord): string => status?.learningStatus ?? 'unseen',

  /** Whether two lists mean the same word by it, whatever they know of it. */
  equals: (one: GlossaryWord, other: GlossaryWord): boolean => one.word === other.word && one.addTime === other.addTime,
}
