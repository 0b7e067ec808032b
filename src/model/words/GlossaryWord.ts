/** A word in a word book. */
export interface GlossaryWord {
  readonly id: string
  readonly word: string
  /** By which the words of a book are sorted. */
  readonly addTime: string
  /** How far the learner is with it; absent before the first lesson. */
  readonly status?: { readonly learningStatus: string }
}

export const GlossaryWord = {
  getLearningStatus: ({ status }: GlossaryWord): string => status?.learningStatus ?? 'unseen',

  /** Whether two lists mean the same word by it, whatever they know of it. */
  equals: (one: GlossaryWord, other: GlossaryWord): boolean => one.word === other.word && one.addTime === other.addTime,
}
