/** All that the coach's rules remember of a conversation. */
export interface Memory {
  /** The title of the talk, and how far the learner has come in it. */
  readonly talk?: string
  readonly step?: number
  /** An answer to the question that was asked last, when it isn't one of the talk. */
  readonly example?: string | undefined
  /** Nobody likes to hear a question twice. */
  readonly asked: readonly string[]
}

export const nothingYet: Memory = { asked: [] }
