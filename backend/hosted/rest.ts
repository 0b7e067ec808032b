import { isJsonObject } from '#/base/json'
import { networkOf } from '../asking'
import { Turns } from '../Turns'
import { asCaller, asText, type Claims, type Database, type Session } from './database'
import { columns, orderAndLimit, quoted, quotedList, where } from './query'
import { Refusal } from './Refusal'

interface Statement {
  readonly sql: string
  /** Its values: $1, $2 ... */
  readonly parameters: string[]
  readonly answers: 'nothing' | 'list' | 'value'
}

const table = (name: string) => `public.${quoted(name)}`

/** Postgres writes the JSON itself, with dates and numbers as clients of a hosted project get them. */
const asJson = (select: string, item = '_row') =>
  `select count(*)::int as count, json_agg(${item})::text as list from (${select}) as _row`

/**
 * What one request may want, since all others wait for it. The app sends a hundred records at most, looks for no more than 150
 * values and for no patterns.
 */
const most = { records: 250, values: 300, patterns: 10 }

/** Those in a list, or in the lists of a procedure. */
const countRecords = (value: unknown): number =>
  Array.isArray(value)
    ? value.filter(isJsonObject).length
    : isJsonObject(value)
      ? Math.max(0, ...Object.values(value).filter(Array.isArray).map(countRecords))
      : 0

function refuseTooMuch({ sql, parameters }: Statement, body: string) {
  const patterns = sql.match(/ i?like \$/g)?.length ?? 0
  const records = countRecords(JSON.parse(body || '[]'))
  if (records > most.records || parameters.length > most.values || patterns > most.patterns)
    throw new Refusal(413, 'PGRST413', 'That is too much for one request')
}

/** Answers requests for rows of tables and views, and calls of procedures, as PostgREST would. */
export class Rest {
  readonly #turns: Turns

  /** @param most of what is asked goes to the database at once. */
  constructor(
    private readonly db: Database,
    most: number,
  ) {
    this.#turns = new Turns({ most, mostOfOne: Math.ceil(most / 2), mostWaiting: 200 })
  }

  async answer(request: Request, name: string, claims: Claims): Promise<Response> {
    const procedure = /^rpc\/(.+)$/.exec(name)?.[1]
    const isCreating = request.method === 'POST' && !procedure
    const body = await request.text()
    const statement = procedure ? await this.#call(procedure, body) : await this.#translate(request, name, body)
    if (claims.role !== 'service_role') refuseTooMuch(statement, body)
    const { sql, parameters, answers } = statement
    const isSingle = request.headers.get('accept')?.includes('vnd.pgrst.object')

    const ask = async (tx: Session) => {
      const { rows } = await tx.query<{ count: number; list: string | null }>(sql, parameters, asText)
      const { count = 0, list } = rows[0] ?? {}
      // Refused in here, so that nothing stays written.
      if (isSingle && answers === 'list' && count !== 1) {
        const details = `The result contains ${count} rows`
        throw new Refusal(406, 'PGRST116', 'Cannot coerce the result to a single JSON object', details)
      }
      return list ?? '[]'
    }
    const asker = { network: networkOf(request) ?? '', account: claims.sub ?? '' }
    const list = await this.#turns.take(() => asCaller(this.db, claims, request.headers, ask), asker)
    if (answers === 'nothing') return new Response(null, { status: isCreating ? 201 : 204 })
    return new Response(isSingle || answers === 'value' ? list.slice(1, -1) : list, {
      status: isCreating ? 201 : 200,
      headers: { 'content-type': 'application/json; charset=utf-8' },
    })
  }

  async #translate(request: Request, name: string, body: string): Promise<Statement> {
    const query = new URL(request.url).searchParams
    const parameters: string[] = []
    if (request.method === 'GET') {
      const rows = `select ${columns(query)} from ${table(name)}${where(query, parameters)}${orderAndLimit(query)}`
      return { sql: asJson(rows), parameters, answers: 'list' }
    }
    const write = await this.#write(request, name, body, query, parameters)
    // "returning" needs the right to read.
    if (!request.headers.get('prefer')?.includes('return=representation'))
      return { sql: write, parameters, answers: 'nothing' }
    const rows = `select ${columns(query)} from _written`
    return { sql: `with _written as (${write} returning *) ${asJson(rows)}`, parameters, answers: 'list' }
  }

  async #write(
    request: Request,
    name: string,
    body: string,
    query: URLSearchParams,
    parameters: string[],
  ): Promise<string> {
    const rows: object | object[] = JSON.parse(body || '[]')
    // The client names them in the address, also those that are undefined: a value that is missing is null then.
    const named = query.get('columns')?.replaceAll('"', '').split(',')
    const given = quotedList([...new Set(named ?? [rows].flat().flatMap(Object.keys))])
    if (body) parameters.push(Array.isArray(rows) ? body : `[${body}]`)
    const source = `select ${given} from json_populate_recordset(null::${table(name)}, $1)`
    if (request.method === 'POST') {
      const insert = `insert into ${table(name)} (${given}) ${source}`
      return insert + (await this.#onConflict(name, query, request.headers.get('prefer') ?? '', given))
    }

    const which = where(query, parameters)
    if (!which) throw new Refusal(400, '21000', `${request.method} requires a WHERE clause`)
    if (request.method === 'DELETE') return `delete from ${table(name)}${which}`
    if (request.method === 'PATCH') return `update ${table(name)} set (${given}) = (${source})${which}`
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

  async #call(name: string, body: string): Promise<Statement> {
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
    const types = given.map((argument) => `${quoted(argument)} ${found.types?.[argument]}`)
    const source = given.length > 0 ? `json_to_record($1) as _given(${types.join(', ')}), ` : ''
    const passed = given.map((argument) => `${quoted(argument)} => _given.${quoted(argument)}`)
    const result = `select _result from ${source}lateral ${table(name)}(${passed.join(', ')}) as _result`
    return {
      sql: asJson(result, '_result'),
      parameters: given.length > 0 ? [body] : [],
      answers: found.isSet ? 'list' : 'value',
    }
  }
}
