import type { JsonObject } from '#/base/json'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Change } from '#/data/synced/Change'
import type { Query } from '#/data/synced/Query'
import { type PulledModel, SyncedModel } from '#/data/synced/SyncedModel'
import { modelOf } from '#/data/synced/syncedModels'
import type { HostedFailure, SupabaseService } from './SupabaseService'

/** The backend gives no more rows at once. */
const pageSize = 1000
/** A longer list makes an address that servers refuse. */
const listSize = 150

type Rows = Outcome<readonly JsonObject[], HostedFailure>

/** Any of these values, as filters name them. The client's own `in` lets a quotation mark in a word end the word. */
const listOf = (values: readonly (string | number | boolean | null)[]) =>
  `(${values.map((value) => `"${String(value).replace(/["\\]/g, '\\$&')}"`).join()})`

/** The same query in several, each with a part of its long list. */
function divide(query: Query): Query[] {
  const long = Object.entries(query.where ?? {}).find(([, values]) => Array.isArray(values) && values.length > listSize)
  if (!long) return [query]
  const [field, values] = long as [string, readonly string[]]
  const parts = Array.from({ length: Math.ceil(values.length / listSize) }, (_, index) =>
    values.slice(index * listSize, (index + 1) * listSize),
  )
  return parts.flatMap((part) => divide({ ...query, where: { ...query.where, [field]: part } }))
}

/** The tables and views of the hosted backend, as far as the learner may see them. */
export class HostedTables {
  constructor(private readonly supabase: Pick<SupabaseService, 'ask'>) {}

  /** All rows that a query means, however many they are. */
  async select(model: PulledModel, query: Query): Promise<Rows> {
    const rows: JsonObject[] = []
    for (const part of divide(query))
      for (let from = 0; ; from += pageSize) {
        const limit = Math.min(pageSize, (query.limit ?? Number.POSITIVE_INFINITY) - from)
        if (limit <= 0) break
        const page = await this.#selectPage(model, part, from, from + limit - 1)
        if (!page.ok) return page
        rows.push(...page.value)
        if (page.value.length < pageSize) break
      }
    return success(rows)
  }

  /** Makes a learner's change. Made twice, it changes nothing more. */
  async change(change: Change, signal: AbortSignal): Promise<Outcome<unknown, HostedFailure>> {
    const model = modelOf(change.model)
    if (!(model instanceof SyncedModel)) return refusal({ kind: 'refused', message: `${model.name} is only read` })
    return this.supabase.ask((client) => {
      const rows = client.from(model.remoteName)
      if ('removed' in change) {
        let request = rows.delete()
        for (const [field, value] of Object.entries(change.removed)) {
          const column = model.remoteColumns[field] ?? field
          request = Array.isArray(value) ? request.filter(column, 'in', listOf(value)) : request.eq(column, value)
        }
        return request.abortSignal(signal)
      }
      const saved = change.saved.map((record) => model.toRemoteRow(record))
      return rows.upsert(saved, { onConflict: model.identity.join() }).abortSignal(signal)
    })
  }

  #selectPage(model: PulledModel, { where = {}, orderBy = {} }: Query, from: number, to: number): Promise<Rows> {
    return this.supabase.ask((client) => {
      let rows = client.from(model.remoteName).select(Object.values(model.remoteColumns).join())
      for (const [field, condition] of Object.entries(where)) {
        const column = model.remoteColumns[field] ?? field
        if (condition === undefined) continue
        if (condition === null) rows = rows.is(column, null)
        else if (Array.isArray(condition)) rows = rows.filter(column, 'in', listOf(condition))
        else if (typeof condition !== 'object') rows = rows.eq(column, condition)
        else for (const [bound, value] of Object.entries(condition)) rows = rows.filter(column, bound, value)
      }
      for (const [field, direction] of Object.entries(orderBy))
        rows = rows.order(model.remoteColumns[field] ?? field, { ascending: direction === 'asc' })
      // Without a last word on the order, a row could come on two pages and another on none.
      return rows.order(model.keyColumn).range(from, to)
    }) as Promise<Rows>
  }
}
