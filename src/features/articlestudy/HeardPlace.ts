import { type Off, Store } from '#/base/Store'
import { type ArticleSentence, toMs } from '#/model/articles/ArticleSentence'

interface State {
  /** The sentence that is heard, or was last. */
  readonly index: number
  /** The last word of it that has begun; -1 before the first. */
  readonly partIndex: number
}

/** What is read at a frame is seen after it: words turn green so much before their marks. */
export const leadMs = 50

/**
 * The sentence at a time: one that has ended stays until the next begins, and the last one for good. -1 before the first.
 */
export function findArticleSentenceIndexAt(sentences: readonly ArticleSentence[], positionMs: number): number {
  const index = sentences.findIndex(({ start, end }) => positionMs < toMs(start) || positionMs < toMs(end))
  const { start } = sentences[index] ?? {}
  if (start === undefined) return sentences.length - 1
  return positionMs < toMs(start) ? index - 1 : index
}

/** Where in the text the voice is, word by word. */
export class HeardPlace extends Store<State> {
  readonly #rows = new Map<number, () => void>()

  constructor() {
    super({ index: 0, partIndex: -1 })
    let before = this.state.index
    this.subscribe(() => {
      const { index } = this.state
      if (index !== before) this.#rows.get(before)?.()
      before = index
      this.#rows.get(index)?.()
    })
  }

  /** For a sentence on the screen: it is told only when the voice comes, goes on in it or leaves. */
  followRow(index: number, listener: () => void): Off {
    this.#rows.set(index, listener)
    return () => {
      if (this.#rows.get(index) === listener) this.#rows.delete(index)
    }
  }

  /** In the silence before the first sentence it stays as it is; only the very beginning is that of the first. */
  follow(sentences: readonly ArticleSentence[], positionMs: number) {
    const aheadMs = Math.round(positionMs) + leadMs
    const found = findArticleSentenceIndexAt(sentences, aheadMs)
    const last = positionMs > 0 ? Math.min(this.state.index, sentences.length - 1) : 0
    const index = Math.max(0, found < 0 ? last : found)
    const parts = sentences[index]?.parts ?? []
    const hasBegun = positionMs > 0 && found >= 0
    this.update({ index, partIndex: hasBegun ? parts.findLastIndex(({ start }) => toMs(start) <= aheadMs) : -1 })
  }
}
