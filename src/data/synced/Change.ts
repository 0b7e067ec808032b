import type { PulledModel } from './SyncedModel'

export type Fields = Readonly<Record<string, string | number | boolean | null>>

/** Which records are removed: those that have each of these values, or one of several. */
export type Removed = Readonly<Record<string, Fields[string] | readonly string[]>>

/** What a learner changed: records of one model that were written, or the values of all that were removed. */
export type Change = { readonly model: string } & (
  | { readonly saved: readonly Fields[] }
  | { readonly removed: Removed }
)

/** Tells which records the changes are about. */
export function affectedBy(changes: readonly Change[], { name, key }: PulledModel): (record: Fields) => boolean {
  const own = changes.filter((change) => change.model === name)
  const saved = new Set(own.flatMap((change) => ('saved' in change ? change.saved.map((record) => record[key]) : [])))
  const removed = own.flatMap((change) => ('removed' in change ? [Object.entries(change.removed)] : []))
  return (record) =>
    saved.has(record[key] ?? null) ||
    removed.some((values) => values.every(([field, value]) => [value].flat().includes(record[field] ?? null)))
}
