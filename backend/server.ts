import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import type { Server } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import type { AddressInfo, Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createAdaptorServer } from '@hono/node-server'
import { Hono } from 'hono'
import { except } from 'hono/combine'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import { WebSocketServer } from 'ws'
import type { ApiDatabase } from './ApiDatabase'
import type { Letter, MailServer } from './accounts/Mail'
import { type Env, refuse, turnAway } from './answers'
import { builtApp, liveApp } from './app'
import { askerOf, workFor } from './asking'
import { getCertificate } from './certificate'
import { type Seed, TestLearner } from './hosted/TestLearner'
import type { LanguageServers } from './language/Language'
import { hearOut, limitBodies } from './limitBodies'
import { openParts, type Parts } from './parts'
import { rest } from './rest'
import { root, settings } from './settings'
import { needsSignature } from './signature'
import { socket } from './socket'
import { type Behaviour, type Received, TestControl } from './TestControl'
import { TooMuchWaiting } from './Turns'

export interface BackendOptions {
  /** Any free one, if not given. */
  port?: number
  host?: string
  /** Where accounts and uploads are kept. Without it they vanish with the backend. */
  folder?: string
  /** Another folder for what all servers on the same database have to reach, or "project" for the storage of that. */
  filesAt?: string
  /** The folder of the built app. */
  app?: string
  /** Serves the app from its sources instead. */
  isLive?: boolean
  /** Encrypts, for browsers on other machines. */
  isSecure?: boolean
  /** Servers that understand language. Without them, a dictionary and rules do what they can. */
  languageServers?: LanguageServers
  /** Without one, e-mails are written into the log. */
  mailServer?: MailServer
  /** Remembers every request for `received` and every e-mail for `letters`, and shares its database with other tests. */
  isOfTest?: boolean
}

export interface Backend {
  readonly url: string
  /** The requests that an address got, oldest first; all of them without an address. */
  received(address?: string): readonly Received[]
  /** Treats the requests of an address differently until the answer is called. */
  behave(address: string, behaviour: Behaviour): () => void
  /** The e-mails that learners got, oldest first. */
  readonly letters: readonly Letter[]
  /** Says something to every open chat socket. */
  send(packet: { type: string; requestId?: string; dataBody: unknown }): void
  /** Breaks every open chat socket. */
  dropSockets(): void
  /**
   * The learner of the test, who gets what is given here. Every browser that comes to this backend for the first time from
   * now on is signed in as this learner, and so is the one that came first before.
   */
  seed(seed?: Seed): Promise<TestLearner>
  /** Writes a message to one learner, or to all of them without a "user_id". */
  sendMessage(message: { title: string; content?: string; priority?: number; user_id?: string }): Promise<void>
  /** What the API server keeps. */
  readonly db: ApiDatabase
  /** Makes every token invalid. */
  expireSessions(): Promise<void>
  close(): Promise<void>
}

const services = ['/api/*', '/bff/*', '/voices/*', '/data/*', '/upload/*', '/assets-host/*', '/standins/*']

const isThisMachine = /^$|^::1$|^(::ffff:)?127\./

/** All services of the app and the app itself, on one address. */
export async function startBackend({
  port = 0,
  host = '127.0.0.1',
  folder,
  filesAt,
  app = join(root, 'dist'),
  isLive = false,
  isSecure = false,
  languageServers,
  mailServer,
  isOfTest = true,
}: BackendOptions = {}): Promise<Backend> {
  const control = new TestControl(isOfTest)
  const routes = new Hono<Env>()
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: 2 * 1024 * 1024, // half a minute of speech has half a megabyte
    handleProtocols: (protocols) => protocols.has('app') && 'app',
  })
  const data = folder ?? mkdtempSync(join(tmpdir(), 'tavrino-'))
  mkdirSync(data, { recursive: true })
  let letIn = () => {}
  const isReady = new Promise<void>((resolve) => {
    letIn = resolve
  })
  const server = createAdaptorServer({
    async fetch(request, bindings) {
      await isReady // the port is open before all parts are there
      return routes.fetch(request, bindings)
    },
    websocket: { server: sockets },
    ...(isSecure && { createServer: createSecureServer, serverOptions: await getCertificate(data) }),
  }) as Server
  const page = isLive ? await liveApp(server) : { app: builtApp(app), close: async () => {} }

  // Longer than any proxy keeps an idle connection, or it would send a request into one that just ends here.
  server.keepAliveTimeout = 125_000
  const connections = new Set<Socket>()
  server.on('connection', (connection: Socket) => {
    connections.add(connection)
    connection.once('close', () => connections.delete(connection))
  })

  // The port comes before the accounts: it keeps a second backend away from them.
  server.listen(port, host)
  await once(server, 'listening')
  const { port: actualPort } = server.address() as AddressInfo
  const {
    parts,
    db,
    letters,
    close: closeParts,
  } = await openParts({
    data,
    database: folder && join(folder, 'database'),
    filesAt,
    languageServers,
    mailServer,
    isOfTest,
    async askHere(address, init) {
      await isReady
      return routes.request(address, init)
    },
  })
  const { accounts, coach, hosted, studySessions } = parts

  routes.use(compress())
  routes.use(async (c, next) => {
    const { protocol, host } = new URL(c.req.url)
    c.set('origin', `${c.req.header('x-forwarded-proto') ?? protocol.slice(0, -1)}://${host}`)
    for (const [name, part] of Object.entries(parts)) c.set(name as keyof Parts, part)
    // Without a web server in front, as for a class in the same house, the caller is whoever has connected.
    const caller = c.env?.incoming?.socket.remoteAddress ?? ''
    if (!c.req.header('x-forwarded-for') && !isThisMachine.test(caller))
      c.req.raw.headers.set('x-forwarded-for', caller)
    return workFor(askerOf(c.req.raw), next)
  })
  for (const path of services) routes.use(path, cors({ exposeHeaders: ['*'] }))
  routes.use(hearOut, limitBodies())
  routes.use(control.recording)
  // The app compares the speed of hosts with bare requests.
  for (const path of ['/api/*', '/bff/*', '/voices/*'])
    routes.use(path, except('/api/ping', needsSignature(settings.TAVRINO_SIGNING_SECRET)))
  routes.use(control.behaving)

  routes.route('/', rest)
  routes.route('/', socket(control))
  for (const path of services)
    routes.all(path, (c) => {
      console.warn(`Nothing answers to ${c.req.method} ${c.req.path}`)
      return c.notFound()
    })
  routes.route('/', page.app)
  routes.onError((error, c) => {
    if (error instanceof TooMuchWaiting) return turnAway(c, 429, 'You have too much waiting. Try again in a moment.')
    // What is still being answered when the backend ends has nothing to ask any more, and nobody who hears it.
    if (error.name !== 'AbortError' && !closing) console.error(`${c.req.method} ${c.req.path}:`, error) // else the backend ends
    // Only the API has an envelope. Elsewhere, its status of 200 would pass for a success.
    return /^\/(api|bff)\//.test(c.req.path) ? refuse(c, 500) : c.body(null, 500)
  })

  let closing: Promise<void> | undefined
  async function close() {
    await coach.close() // before the phones turn to another server
    for (const client of sockets.clients) client.terminate()
    await page.close()
    // Nobody gets an answer any more. The port goes last, as it came first: it keeps a second backend away from what is
    // open here.
    server.on('connection', (connection: Socket) => connection.destroy())
    for (const connection of connections) connection.destroy()
    await closeParts()
    const closed = once(server, 'close')
    server.close()
    await closed
    if (!folder) rmSync(data, { recursive: true, force: true })
  }

  letIn()
  const chats = () => [...sockets.clients].filter((client) => client.protocol === 'app')
  return {
    url: `${isSecure ? 'https' : 'http'}://localhost:${actualPort}`,
    received: (address) => control.received(address),
    behave: (address, behaviour) => control.behave(address, behaviour),
    letters,
    db,
    send: (packet) => {
      const text = JSON.stringify({ requestId: null, token: null, timestamp: Date.now(), ...packet })
      for (const chat of chats()) chat.send(text)
    },
    dropSockets: () => {
      for (const chat of chats()) chat.terminate()
    },
    async seed(seed = {}) {
      const { id } = await accounts.share()
      if (seed.study) await studySessions.add(id, ...seed.study)
      const { user } = await hosted.openSession(id)
      const learner = new TestLearner(hosted, user.id)
      await learner.add(seed)
      return learner
    },
    sendMessage: (message) => hosted.ask('/rest/v1/system_notifications', message),
    expireSessions: () => accounts.signOutEverybody(),
    close: () => (closing ??= close()),
  }
}
