/** All that the coach's rules remember of a conversation. */
export interface Memory {
  /** The title of the talk, and how far the learner has come in it. */
  readonly talk?: string
  readonly step?: number
  /** The last question, when it was about what the learner has said, and isn't one of the talk. */
  readonly between?: { readonly question: string; readonly example: string }
  /** Nobody likes to hear a question twice. */
  readonly asked: readonly string[]
}

export const nothingYet: Memory = { asked: [] }
