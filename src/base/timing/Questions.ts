/** A learner who never stops, or a question that changes something itself, gets the last answer. */
const mostAttempts = 5

/**
 * Questions about what the learner may change while the answer is on its way. Such an answer knows nothing of the change, and
 * would undo it on the screen: so the question is asked once more.
 */
export class Questions {
  #changes = 0
  #underway: Promise<unknown> | undefined

  async ask<Answer>(question: () => Promise<Answer>): Promise<Answer> {
    for (let attempt = 1; ; attempt++) {
      const changes = this.#changes
      if (this.#underway !== undefined) await this.#underway
      const answer = await question()
      if (changes === this.#changes || attempt === mostAttempts) return answer
    }
  }

  /** Something is different from now on where the answers come from. */
  outdate() {
    this.#changes++
  }

  /** Makes a change that shows already. Until it is made, nobody is asked: the answer would undo it. */
  during<Answer>(change: Promise<Answer>): Promise<Answer> {
    this.outdate()
    this.#underway = Promise.allSettled([this.#underway, change])
    return change
  }
}
