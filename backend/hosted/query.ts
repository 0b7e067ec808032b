import { Refusal } from './Refusal'

/** The addresses of a table's rows speak PostgREST's language; these functions put it into SQL. */

export const quoted = (name: string) => `"${name.replaceAll('"', '""')}"`
export const quotedList = (names: readonly string[]) => names.map(quoted).join(', ')

const comparisons: Record<string, string> = {
  eq: '=',
  neq: '<>',
  gt: '>',
  gte: '>=',
  lt: '<',
  lte: '<=',
  like: 'like',
  ilike: 'ilike',
}

/** The conditions of `(a.eq.1,or(b.eq."2,3",c.in.(4,5)))`. */
function readConditions(text: string): string[] {
  const items: string[] = []
  let item = ''
  let depth = 0
  // Quotation marks count only around a whole value.
  for (const [part] of text.slice(1, -1).matchAll(/(?<=[.,(])"(?:[^"\\]|\\.)*"(?=[,)]|$)|./gs)) {
    depth += part === '(' ? 1 : part === ')' ? -1 : 0
    if (part === ',' && depth === 0) {
      items.push(item)
      item = ''
    } else item += part
  }
  return item || items.length > 0 ? [...items, item] : []
}

/** The values of `(a,"b,c")`. */
function readValues(list: string): string[] {
  if (list === '()') return []
  const values = `${list.slice(1, -1)},`.matchAll(/"((?:[^"\\]|\\.)*)",|([^,]*),/gs)
  return [...values].map(([, quoted, bare = '']) => quoted?.replace(/\\(.)/gs, '$1') ?? bare)
}

/** One filter, such as `not.is.null`, `gte.5` or `in.(a,"b,c")`, as a condition. Its values join the parameters. */
export function condition(column: string, filter: string, parameters: string[]): string {
  const [, not = '', operator = '', value = ''] = /^(not\.)?(\w+)\.(.*)$/s.exec(filter) ?? []
  const bind = (text: string) => `$${parameters.push(text)}`
  const negate = (sql: string) => (not ? `not (${sql})` : sql)
  if (operator === 'in') {
    const places = readValues(value).map(bind)
    return negate(places.length > 0 ? `${quoted(column)} in (${places.join(', ')})` : 'false')
  }
  if (operator === 'is' && /^(null|true|false)$/.test(value)) return negate(`${quoted(column)} is ${value}`)
  const comparison = comparisons[operator]
  if (!comparison) throw new Refusal(400, 'PGRST100', `"failed to parse filter (${filter})"`)
  return negate(
    `${quoted(column)} ${comparison} ${bind(operator.endsWith('like') ? value.replaceAll('*', '%') : value)}`,
  )
}

/** `or=(a.eq.1,and(b.eq.2,c.is.null))` */
function group(kind: string, list: string, parameters: string[]): string {
  const parts = readConditions(list).map((item) => {
    const [, inner, innerList] = /^(or|and)(\(.*\))$/s.exec(item) ?? []
    if (inner && innerList) return group(inner, innerList, parameters)
    const dot = item.indexOf('.')
    return condition(item.slice(0, dot), unquotedValue(item.slice(dot + 1)), parameters)
  })
  return `(${parts.join(` ${kind} `)})`
}

/** Inside a group, a value with commas comes in quotes. */
const unquotedValue = (filter: string) =>
  filter.replace(/^((?:not\.)?\w+\.)"(.*)"$/s, (_, start, value) => start + value.replace(/\\(.)/gs, '$1'))

const reserved = new Set(['select', 'order', 'limit', 'offset', 'on_conflict', 'columns'])

export function where(query: URLSearchParams, parameters: string[]): string {
  const conditions = [...query]
    .filter(([name]) => !reserved.has(name))
    .map(([name, value]) =>
      name === 'or' || name === 'and' ? group(name, value, parameters) : condition(name, value, parameters),
    )
  return conditions.length > 0 ? ` where ${conditions.join(' and ')}` : ''
}

/** A hosted project never answers with more rows than this, unless its settings say so. */
const maxRows = 1000

export function orderAndLimit(query: URLSearchParams): string {
  const terms = query.get('order')?.split(',') ?? []
  const order = terms.map((term) => {
    const [, column = '', direction = 'asc', nulls] =
      /^(.+?)(?:\.(asc|desc))?(?:\.nulls(first|last))?$/.exec(term) ?? []
    return `${quoted(column)} ${direction}${nulls ? ` nulls ${nulls}` : ''}`
  })
  const limit = Math.min(Number(query.get('limit') ?? maxRows), maxRows)
  return `${order.length > 0 ? ` order by ${order.join(', ')}` : ''} limit ${limit} offset ${Number(query.get('offset'))}`
}

export function columns(query: URLSearchParams): string {
  const names = query.get('select') ?? '*'
  if (/[(:>]/.test(names)) throw new Refusal(400, 'PGRST127', 'Feature not implemented', `select=${names}`)
  return names === '*' ? '*' : quotedList([...new Set(names.split(','))]) // one a thousand times takes seconds
}
