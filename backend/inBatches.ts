import { inTurn } from '#/base/timing/inTurn'

/** Hands on what it is given, in this order: all that has come while it was at work goes together. */
export function inBatches<Item>(work: (items: readonly Item[]) => Promise<unknown>) {
  const turns = inTurn()
  let waiting: Item[] = []
  return (item: Item) => {
    if (waiting.push(item) > 1) return // it goes with the one before
    turns(() => {
      const items = waiting
      waiting = []
      return work(items)
    }).catch((error) => console.warn('Nobody hears of it:', error))
  }
}
