import type { Value } from '#/data/databases/engine/Database'
import type { Query } from '#/data/synced/Query'
import type { PulledModel } from '#/data/synced/SyncedModel'

const operators = { gt: '>', gte: '>=', lt: '<', lte: '<=' }

/** A time ends in "Z" when this device wrote it and in "+00:00" when the backend did; without either, texts compare. */
const withoutZone = (text: string) => `replace(replace(${text}, 'Z', ''), '+00:00', '')`

/** A query in SQL. The parts name their values by number, so one can stand in several places. */
export function whichRows(model: PulledModel, { where = {}, orderBy = {}, limit }: Query) {
  const values: Value[] = []
  const column = (field: string) => {
    const name = model.columns[field]
    if (!name) throw new TypeError(`${model.name} has no field "${field}"`)
    return name
  }
  const parameter = (value: unknown) => `?${values.push(typeof value === 'boolean' ? Number(value) : (value as Value))}`

  const conditions = Object.entries(where).flatMap(([field, condition]) => {
    if (condition === undefined) return []
    const name = column(field)
    if (Array.isArray(condition))
      return `${name} IN (SELECT value FROM json_each(${parameter(JSON.stringify(condition))}))`
    if (typeof condition !== 'object' || condition === null) return `${name} IS ${parameter(condition)}`
    return Object.entries(condition).map(([bound, value]) => {
      const [side, limit] =
        typeof value === 'string' ? [withoutZone(name), withoutZone(parameter(value))] : [name, parameter(value)]
      return `${side} ${operators[bound as keyof typeof operators]} ${limit}`
    })
  })
  const order = Object.entries(orderBy).map(([field, direction]) => {
    const name = column(field)
    return `${model.table.columns[name] === 'DATETIME' ? withoutZone(name) : name} ${direction}`
  })
  return {
    where: conditions.join(' AND ') || 'true',
    order: [...order, '_store_id'].join(', '),
    limit: Math.trunc(limit ?? -1),
    values,
  }
}
