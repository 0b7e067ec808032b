/*
 * Turns a batch of words into what a printed test needs: a clue for each word and a link for
 * entering the results. The clues are looked up in the dictionary, and the link is made from the
 * address of the app and the id of the session.
 */
import type { Services } from '#/base/Services'
import type { WordAssessmentSession } from '#/data/synced/models/WordAssessmentSession'
import { WordRepository } from '#/model/words/WordRepository'
import { Device } from '#/platform/Device'
import type { WordAssessmentBatch } from './WordAssessmentRepository'

/** What a printed test holds. */
export interface PaperSheet {
  readonly session: WordAssessmentSession
  /** Opens the page on which the learner enters the results. */
  readonly gradingLink: string
  readonly questions: readonly {
    readonly word: string /** Empty when nobody knows the word. */
    readonly clue: string
  }[]
}

/** Writes tests that are taken on paper. */
export class PaperAssessment {
  static make = ({ get }: Services) => new PaperAssessment(get(WordRepository), get(Device))

  constructor(
    private readonly words: Pick<WordRepository, 'getWordInfo'>,
    private readonly device: { readonly address: { readonly origin: string } },
  ) {}

  async write({ session, items }: WordAssessmentBatch): Promise<PaperSheet> {
    // All lookups start at once, and Promise.all returns them in the order of the items, so the
    // sheet keeps the order of the test.
    const questions = items.map(async ({ word }) => ({ word, clue: await this.#getClue(word) }))
    return { session, gradingLink: this.gradingLinkFor(session.id), questions: await Promise.all(questions) }
  }

  gradingLinkFor(sessionId: string): string {
    // URLSearchParams escapes the id, so it can't break the address.
    return `${this.device.address.origin}/glossary/assessment-grade?${new URLSearchParams({ session_id: sessionId })}`
  }

  async #getClue(word: string): Promise<string> {
    // A failed lookup counts as an unknown word. Without the catch, one rejection would reject
    // Promise.all and the learner would get no sheet at all.
    const entry = await this.words.getWordInfo(word).catch(() => undefined)
    return entry?.getFilterDefinitionMeaning().trim() ?? ''
  }
}
