import { useState } from 'react'
import type { GlossaryWord } from '#/model/words/GlossaryWord'

/** The words of a list that are to be moved or deleted together. */
export interface WordSelection {
  /** While it isn't, a tap on a word opens its page. */
  readonly isActive: boolean
  readonly words: readonly string[]
  readonly isAll: boolean
  has(word: string): boolean
  begin(word?: string): void
  end(): void
  toggle(word: string): void
  toggleAll(): void
}

/** A word that leaves the list is no longer among the chosen ones. */
export function useWordSelection(items: readonly GlossaryWord[]): WordSelection {
  const [chosen, setChosen] = useState<ReadonlySet<string>>()
  const words = chosen ? items.map(({ word }) => word).filter((word) => chosen.has(word)) : []
  const isAll = words.length > 0 && words.length === items.length
  return {
    isActive: chosen !== undefined,
    words,
    isAll,
    has: (word) => chosen?.has(word) ?? false,
    begin: (word) => setChosen(new Set(word === undefined ? [] : [word])),
    end: () => setChosen(undefined),
    toggle: (word) => {
      const others = new Set(chosen)
      if (!others.delete(word)) others.add(word)
      setChosen(others)
    },
    toggleAll: () => setChosen(new Set(isAll ? [] : items.map(({ word }) => word))),
  }
}
