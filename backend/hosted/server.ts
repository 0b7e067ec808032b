import type { PGlite } from '@electric-sql/pglite'
import type { HttpBindings } from '@hono/node-server'
import { Hono } from 'hono'
import { auth } from './auth'
import { type Claims, openDatabase } from './database'
import { describeFailure } from './Refusal'
import { Rest } from './rest'
import { registerFiles, storage } from './storage'
import { openTokens, type Tokens } from './tokens'

export interface HostedEnv {
  Bindings: HttpBindings
  Variables: { claims: Claims }
}

export interface HostedKeys {
  /** Goes with every request of the app. It opens nothing. */
  readonly publicKey: string
  /** Opens everything; for the API server alone. */
  readonly secretKey: string
}

async function readClaims(request: Request, { publicKey, secretKey }: HostedKeys, tokens: Tokens): Promise<Claims> {
  const token = request.headers.get('authorization')?.replace(/^Bearer /, '')
  if (token === secretKey) return { role: 'service_role' }
  if (!token || token === publicKey) return { role: 'anon' }
  return (await tokens.read(token)) as unknown as Claims
}

/** What a hosted project answers, on a database of our own. */
async function services(db: PGlite, keys: HostedKeys) {
  await registerFiles(db)
  const tokens = await openTokens(db)
  const rest = new Rest(db)
  return new Hono<HostedEnv>()
    .use(async (c, next) => {
      const isFile = /^\/storage\/v1\/object\/(public|sign)\//.test(c.req.path) && c.req.method === 'GET'
      if (!isFile && !Object.values(keys).includes(c.req.header('apikey') ?? ''))
        return c.json({ message: 'Invalid API key' }, 401)
      const claims = await readClaims(c.req.raw, keys, tokens).catch(() => undefined)
      if (!claims) return c.json({ code: 'PGRST303', message: 'JWT expired', details: null, hint: null }, 401)
      c.set('claims', claims)
      return next()
    })
    .all('/rest/v1/:name{.+}', (c) => rest.answer(c.req.raw, c.req.param('name'), c.var.claims))
    .route('/auth/v1', auth(db, tokens))
    .route('/storage/v1', storage(db, tokens))
    .onError((error, c) => {
      const answer = describeFailure(error, c.var.claims?.role !== 'anon')
      if (answer) return answer
      console.error(`${c.req.method} ${c.req.path}:`, error)
      return c.json({ message: String(error) }, 500)
    })
}

/** What is kept in a folder opens right away; what only lives in memory, for tests, with the first question. */
export function hostedServer(keys: HostedKeys, folder?: string) {
  const open = async () => {
    const db = await openDatabase(folder)
    return { db, app: await services(db, keys) }
  }
  let opening = folder ? open() : undefined
  return {
    async fetch(request: Request, bindings: HttpBindings) {
      opening ??= open()
      return (await opening).app.fetch(request, bindings)
    },
    close: async () => (await opening)?.db.close(),
  }
}
