/*
 * Holds the sentences a learner has saved from one article, sorted for display. A load asks the
 * repository and publishes the answer through the store, unless a later load has begun meanwhile.
 * A failed load never takes away a list that is already there.
 */
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { parseSourcePosition } from '#/model/sentences/SentenceSource'
import { UserSentenceBookRepository, type UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  readonly sentences: readonly UserSentenceBookSentence[]
}

/** Its place in the article. */
export function indexOf(sentence: UserSentenceBookSentence): number {
  const index = parseSourcePosition(sentence)?.sentenceIndex
  // A source without a numeric index counts as the first sentence; a fraction is cut off, so 3.7
  // becomes 3.
  return typeof index === 'number' ? Math.trunc(index) : 0
}

/** What the learner has kept of an article, in whichever folder, as it follows in the article. */
export class SavedSentences extends Store<State> {
  static open = ({ get }: Services, articleId: string) => new SavedSentences(articleId, get(UserSentenceBookRepository))

  /**
   * Number of the latest load; an answer that carries an older one is dropped.
   */
  #turn = 0

  constructor(
    private readonly articleId: string,
    private readonly repository: Pick<UserSentenceBookRepository, 'getSentencesBySource'>,
  ) {
    super({ status: 'loading', sentences: [] })
  }

  async load() {
    const turn = ++this.#turn
    // Only a failure goes back to loading. A list that is ready stays so while it is asked for
    // again.
    if (this.state.status === 'failed') this.update({ status: 'loading' })
    const found = await this.repository.getSentencesBySource(this.articleId)
    if (turn !== this.#turn) return // a newer question is on its way
    if (!found) return this.update({ status: this.state.status === 'ready' ? 'ready' : 'failed' })
    // toSorted leaves the repository's array untouched. Sentences with the same index follow by
    // the time they were saved, oldest first.
    const sentences = found.toSorted(
      (one, other) => indexOf(one) - indexOf(other) || Date.parse(one.createdAt) - Date.parse(other.createdAt),
    )
    this.update({ status: 'ready', sentences })
  }
}
