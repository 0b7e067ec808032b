import { useState } from 'react'

/** The items of a list that are to be moved or deleted together, by their keys. */
export interface Selection {
  /** While it isn't, a tap on an item opens it. */
  readonly isActive: boolean
  readonly chosen: readonly string[]
  readonly isAll: boolean
  has(key: string): boolean
  begin(...keys: readonly string[]): void
  end(): void
  /** Goes on with nothing chosen. */
  clear(): void
  toggle(key: string): void
  toggleAll(): void
}

interface SelectionOptions {
  /** The list is searched: what it doesn't show any more stays chosen, in the order in which it was. */
  readonly isSearched?: boolean
}

/** An item that leaves the list is no longer among the chosen ones. */
export function useSelection(keys: readonly string[], { isSearched = false }: SelectionOptions = {}): Selection {
  const [marked, setMarked] = useState<ReadonlySet<string>>()
  const shown = marked ? keys.filter((key) => marked.has(key)) : []
  const chosen = isSearched ? [...(marked ?? [])] : shown
  const isAll = shown.length > 0 && shown.length === keys.length
  return {
    isActive: marked !== undefined,
    chosen,
    isAll,
    has: (key) => marked?.has(key) ?? false,
    begin: (...keys) => setMarked(new Set(keys)),
    end: () => setMarked(undefined),
    clear: () => setMarked((before) => before && new Set()),
    toggle: (key) => {
      const others = new Set(marked)
      if (!others.delete(key)) others.add(key)
      setMarked(others)
    },
    toggleAll: () => setMarked(new Set(isAll ? [] : keys)),
  }
}
