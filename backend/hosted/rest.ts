import type { PGlite } from '@electric-sql/pglite'
import { asCaller, asText, type Claims } from './database'
import { columns, orderAndLimit, quoted, quotedList, where } from './query'
import { Refusal } from './Refusal'

/** What gives the rows of an answer. */
interface Rows {
  /** Comes before the "select" that counts and joins them. */
  readonly leading?: string
  readonly select: string
  /** What of each row is told. */
  readonly item?: '_result'
  /** One value in place of a list. */
  readonly isValue?: boolean
}

const table = (name: string) => `public.${quoted(name)}`

/** Answers requests for rows of tables and views, and calls of procedures, as PostgREST would. */
export class Rest {
  constructor(private readonly db: PGlite) {}

  async answer(request: Request, name: string, claims: Claims): Promise<Response> {
    const query = new URL(request.url).searchParams
    const parameters: string[] = []
    const read = async (rows: Rows, status = 200) => {
      const isSingle = request.headers.get('accept')?.includes('vnd.pgrst.object') ?? false
      const list = await this.#read(claims, rows, parameters, isSingle)
      const body = isSingle || rows.isValue ? list.slice(1, -1) : list
      return new Response(body, { status, headers: { 'content-type': 'application/json; charset=utf-8' } })
    }

    if (name.startsWith('rpc/')) return read(await this.#call(name.slice(4), await request.text(), parameters))
    if (request.method === 'GET') {
      const found = `select ${columns(query)} from ${table(name)}${where(query, parameters)}`
      return read({ select: found + orderAndLimit(query) })
    }

    const write = await this.#write(request, name, query, parameters)
    const status = request.method === 'POST' ? 201 : 200
    if (request.headers.get('prefer')?.includes('return=representation')) {
      const leading = `with written as (${write} returning *) `
      return read({ leading, select: `select ${columns(query)} from written` }, status)
    }
    // Without "returning", which needs the right to read.
    await asCaller(this.db, claims, (tx) => tx.query(write, parameters, asText))
    return new Response(null, { status: status === 201 ? 201 : 204 })
  }

  /** The JSON text of a list. Postgres writes it, with dates and numbers as clients of a hosted project get them. */
  #read(claims: Claims, { leading = '', select, item }: Rows, parameters: string[], isSingle: boolean) {
    const sql = `${leading}select count(*)::int as count, json_agg(${item ?? '_row'})::text as list from (${select}) as _row`
    return asCaller(this.db, claims, async (tx) => {
      const { rows } = await tx.query<{ count: number; list: string | null }>(sql, parameters, asText)
      const { count = 0, list } = rows[0] ?? {}
      if (isSingle && count !== 1) {
        const details = `The result contains ${count} rows`
        throw new Refusal(406, 'PGRST116', 'Cannot coerce the result to a single JSON object', details)
      }
      return list ?? '[]'
    })
  }

  async #write(request: Request, name: string, query: URLSearchParams, parameters: string[]): Promise<string> {
    const body = request.method === 'DELETE' ? '' : await request.text()
    const rows: object | object[] = JSON.parse(body || '[]')
    const given = quotedList([...new Set([rows].flat().flatMap(Object.keys))])
    if (body) parameters.push(Array.isArray(rows) ? body : `[${body}]`)
    const source = `select ${given} from json_populate_recordset(null::${table(name)}, $1)`
    if (request.method === 'POST') {
      const insert = `insert into ${table(name)} (${given}) ${source}`
      return insert + (await this.#onConflict(name, query, request.headers.get('prefer') ?? '', given))
    }

    const rest = where(query, parameters)
    if (!rest) throw new Refusal(400, '21000', `${request.method} requires a WHERE clause`)
    if (request.method === 'DELETE') return `delete from ${table(name)}${rest}`
    if (request.method === 'PATCH') return `update ${table(name)} set (${given}) = (${source})${rest}`
    throw new Refusal(405, 'PGRST117', `Unsupported HTTP method: ${request.method}`)
  }

  async #onConflict(name: string, query: URLSearchParams, prefer: string, given: string): Promise<string> {
    const resolution = /resolution=(merge|ignore)/.exec(prefer)?.[1]
    if (!resolution) return ''
    const target = quotedList(query.get('on_conflict')?.split(',') ?? (await this.#primaryKey(name)))
    const change = `update set (${given}) = row(${given.replaceAll(/"(?:[^"]|"")+"/g, 'excluded.$&')})`
    return ` on conflict (${target}) do ${resolution === 'merge' ? change : 'nothing'}`
  }

  async #primaryKey(name: string): Promise<string[]> {
    const { rows } = await this.db.query<{ column: string }>(
      `select attname as column from pg_index join pg_attribute on attrelid = indrelid and attnum = any (indkey)
       where indisprimary and indrelid = $1::regclass`,
      [table(name)],
    )
    return rows.map(({ column }) => column)
  }

  async #call(name: string, body: string, parameters: string[]): Promise<Rows> {
    const given = Object.keys(JSON.parse(body || '{}'))
    const { rows } = await this.db.query<{ isSet: boolean; types: Record<string, string> | null }>(
      `select proretset as "isSet", (select json_object_agg(name, format_type(type, null))
         from unnest(proargnames, proargtypes::oid[]) as _(name, type) where type is not null) as types
       from pg_proc where pronamespace = 'public'::regnamespace and proname = $1`,
      [name],
    )
    const found = rows.find(({ types }) => given.every((argument) => Object.hasOwn(types ?? {}, argument)))
    if (!found) {
      const call = `public.${name}(${given.join(', ')})`
      throw new Refusal(404, 'PGRST202', `Could not find the function ${call} in the schema cache`)
    }
    if (given.length > 0) parameters.push(body)
    const types = given.map((argument) => `${quoted(argument)} ${found.types?.[argument]}`)
    const source = given.length > 0 ? `json_to_record($1) as _given(${types.join(', ')}), ` : ''
    const passed = given.map((argument) => `${quoted(argument)} => _given.${quoted(argument)}`)
    const select = `select _result from ${source}lateral ${table(name)}(${passed.join(', ')}) as _result`
    return { select, item: '_result', isValue: !found.isSet }
  }
}
