import { useState } from 'react'

/** The items of a list that are to be moved or deleted together, by their keys. */
export interface Selection {
  /** While it isn't, a tap on an item opens it. */
  readonly isActive: boolean
  readonly chosen: readonly string[]
  readonly isAll: boolean
  has(key: string): boolean
  begin(key?: string): void
  end(): void
  toggle(key: string): void
  toggleAll(): void
}

/** An item that leaves the list is no longer among the chosen ones. */
export function useSelection(keys: readonly string[]): Selection {
  const [marked, setMarked] = useState<ReadonlySet<string>>()
  const chosen = marked ? keys.filter((key) => marked.has(key)) : []
  const isAll = chosen.length > 0 && chosen.length === keys.length
  return {
    isActive: marked !== undefined,
    chosen,
    isAll,
    has: (key) => marked?.has(key) ?? false,
    begin: (key) => setMarked(new Set(key === undefined ? [] : [key])),
    end: () => setMarked(undefined),
    toggle: (key) => {
      const others = new Set(marked)
      if (!others.delete(key)) others.add(key)
      setMarked(others)
    },
    toggleAll: () => setMarked(new Set(isAll ? [] : keys)),
  }
}
