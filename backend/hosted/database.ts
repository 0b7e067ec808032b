import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { PGlite, type Transaction } from '@electric-sql/pglite'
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

const catalogue = join(root, 'generated/word-books/catalogue.sql')

/** The data were made by migrations that this version doesn't have. */
export class OtherVersion extends Error {
  constructor(folder: string) {
    super(`${folder} was made by another version of Tavrino, which alone can read it. Move it away to begin anew.`)
  }
}

/** Opens the database and brings it up to the newest migration. Without a folder it lives in memory. */
export async function openDatabase(folder?: string): Promise<PGlite> {
  const db = await PGlite.create({ dataDir: folder, relaxedDurability: true })
  await db.exec("set time zone 'UTC'") // else that of this machine; phones compare times as texts
  const { rows } = await db.query("select from pg_namespace where nspname = 'supabase_migrations'")
  if (rows.length === 0) await db.exec(readFileSync(join(import.meta.dirname, 'platform.sql'), 'utf8'))

  const done = await db.query<{ version: string }>('select version from supabase_migrations.schema_migrations')
  const applied = new Set(done.rows.map(({ version }) => version))
  const files = readdirSync(migrations).sort()
  if (folder && [...applied].some((version) => !files.some((file) => file.startsWith(version)))) {
    await db.close()
    throw new OtherVersion(dirname(folder)) // with the accounts, which lie beside it
  }
  for (const file of files) {
    const [, version, name] = /^(\d+)_(.+)\.sql$/.exec(file) ?? []
    if (!version || applied.has(version)) continue
    await db.transaction(async (tx) => {
      await tx.exec(readFileSync(join(migrations, file), 'utf8'))
      await tx.query('insert into supabase_migrations.schema_migrations (version, name) values ($1, $2)', [
        version,
        name,
      ])
    })
  }
  await fillCatalogue(db)
  return db
}

/** Fills the tables that are the same for everybody, when what they should hold has changed. */
async function fillCatalogue(db: PGlite) {
  const sql = readFileSync(catalogue, 'utf8')
  const hash = createHash('sha256').update(sql).digest('hex')
  await db.exec('create table if not exists supabase_migrations.seed_files (path text primary key, hash text not null)')
  const { rows } = await db.query('select from supabase_migrations.seed_files where hash = $1', [hash])
  if (rows.length > 0) return
  await db.transaction(async (tx) => {
    await tx.exec(sql)
    await tx.query(
      `insert into supabase_migrations.seed_files values ('catalogue', $1)
       on conflict (path) do update set hash = excluded.hash`,
      [hash],
    )
  })
}

/** Runs in one transaction in which the access rules see the caller, and procedures the headers of the request. */
export function asCaller<Result>(
  db: PGlite,
  claims: Claims,
  headers: Headers,
  run: (tx: Transaction) => Promise<Result>,
) {
  return db.transaction(async (tx) => {
    await tx.query(
      `select set_config('request.jwt.claims', $1, true), set_config('request.headers', $2, true),
         set_config('role', $3, true)`,
      [JSON.stringify(claims), JSON.stringify(Object.fromEntries(headers)), claims.role],
    )
    return run(tx)
  })
}

/** Parameters go to Postgres as texts, which it turns into each column's type itself. */
export const asText = { serializers: new Proxy({}, { get: () => String }) }
