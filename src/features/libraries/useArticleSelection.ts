import { useState } from 'react'

/** Which articles of a list the learner has marked, in the order in which it happened. */
export function useArticleSelection() {
  const [selected, setSelected] = useState<readonly string[]>([])
  return {
    selected,
    select: setSelected,
    toggle: (id: string) =>
      setSelected((before) => (before.includes(id) ? before.filter((other) => other !== id) : [...before, id])),
    /** All of these, or none when all are. */
    toggleAll: (ids: readonly string[]) => setSelected((before) => (isAllOf(before, ids) ? [] : ids)),
    isAllSelected: (ids: readonly string[]) => isAllOf(selected, ids),
  }
}

function isAllOf(selected: readonly string[], ids: readonly string[]) {
  const marked = new Set(selected)
  return ids.length > 0 && ids.every((id) => marked.has(id))
}
