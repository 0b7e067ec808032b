import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { PGlite, type QueryOptions } from '@electric-sql/pglite'
import { migrations, root } from '../settings'

/** Who asks, as the token of the request says. */
export interface Claims {
  role: 'anon' | 'authenticated' | 'service_role'
  /** The learner. */
  sub?: string
  session_id?: string
  /** When the token ends, in seconds. */
  exp?: number
}

/** What a transaction, or a single question, asks of Postgres. */
export interface Session {
  query<Row>(sql: string, parameters?: unknown[], options?: QueryOptions): Promise<{ rows: Row[] }>
  /** Several statements at once, without parameters. */
  exec(sql: string): Promise<unknown>
}

/** The embedded database, or a Postgres server. */
export interface Database extends Session {
  transaction<Result>(work: (tx: Session) => Promise<Result>): Promise<Result>
  listen(channel: string, hear: (text: string) => void): Promise<unknown>
  close(): Promise<void>
}

const catalogue = join(root, 'generated/word-books/catalogue.sql')

/** The data were made by migrations that this version doesn't have. */
export class OtherVersion extends Error {
  constructor(place: string) {
    super(
      `${place} was made by another version of Tavrino, which alone can read it. Start that one, or move it away to begin anew.`,
    )
  }
}

/** Opens the embedded database, up to date. Without a folder it lives in memory. */
export async function openDatabase(folder?: string): Promise<PGlite> {
  const db = await PGlite.create({ dataDir: folder, relaxedDurability: true })
  await db.exec("set time zone 'UTC'") // else that of this machine; phones compare times as texts
  await bringUpToDate(db, dirname(folder ?? '')) // with the accounts, which lie beside it
  return db
}

/** Brings a database up to the newest migration. Of several servers that start at once, one does it. */
export async function bringUpToDate(db: Database, place: string) {
  try {
    await db.transaction(async (tx) => {
      await tx.exec("set local statement_timeout = 0; select pg_advisory_xact_lock(hashtext('migrations'))")
      await migrate(tx, place)
      await fillCatalogue(tx)
    })
  } catch (error) {
    await db.close()
    throw error
  }
}

async function migrate(db: Session, place: string) {
  const { rows } = await db.query("select from pg_namespace where nspname = 'supabase_migrations'")
  if (rows.length === 0) await db.exec(readFileSync(join(import.meta.dirname, 'platform.sql'), 'utf8'))

  const done = await db.query<{ version: string }>('select version from supabase_migrations.schema_migrations')
  const applied = new Set(done.rows.map(({ version }) => version))
  const files = readdirSync(migrations).sort()
  if ([...applied].some((version) => !files.some((file) => file.startsWith(version)))) throw new OtherVersion(place)
  for (const file of files) {
    const [, version, name] = /^(\d+)_(.+)\.sql$/.exec(file) ?? []
    if (!version || applied.has(version)) continue
    await db.exec(readFileSync(join(migrations, file), 'utf8'))
    await db.query('insert into supabase_migrations.schema_migrations (version, name) values ($1, $2)', [version, name])
  }
}

/** Fills the tables that are the same for everybody, when what they should hold has changed. */
async function fillCatalogue(db: Session) {
  const sql = readFileSync(catalogue, 'utf8')
  const hash = createHash('sha256').update(sql).digest('hex')
  await db.exec('create table if not exists supabase_migrations.seed_files (path text primary key, hash text not null)')
  const { rows } = await db.query('select from supabase_migrations.seed_files where hash = $1', [hash])
  if (rows.length > 0) return
  await db.exec(sql)
  await db.query(
    `insert into supabase_migrations.seed_files values ('catalogue', $1)
     on conflict (path) do update set hash = excluded.hash`,
    [hash],
  )
}

/**
 * Runs in one transaction in which the access rules see the caller, and procedures the headers of the request. Where only a
 * superuser could let the API server pass the rules, it comes as the owner of the tables, for whom there are none.
 */
export function asCaller<Result>(
  db: Database,
  claims: Claims,
  headers: Headers,
  run: (tx: Session) => Promise<Result>,
) {
  return db.transaction(async (tx) => {
    await tx.query(
      `select set_config('request.jwt.claims', $1, true), set_config('request.headers', $2, true),
         set_config('role', case when $3 = 'service_role' and not rolbypassrls then 'none' else $3 end, true)
       from pg_roles where rolname = $3`,
      [JSON.stringify(claims), JSON.stringify(Object.fromEntries(headers)), claims.role],
    )
    return run(tx)
  })
}

/** Parameters go to Postgres as texts, which it turns into each column's type itself. */
export const asText = { serializers: new Proxy({}, { get: () => String }) }
