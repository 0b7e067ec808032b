import { once } from 'node:events'
import { type AddressInfo, createServer, type Socket } from 'node:net'
import type { PGlite } from '@electric-sql/pglite'

/** A message of Postgres' protocol: a letter, its length, and what it says. */
function message(type: string, ...parts: readonly (string | number)[]): Buffer {
  const body = Buffer.concat(
    parts.map((part) => {
      if (typeof part === 'string') return Buffer.from(`${part}\0`)
      const number = Buffer.alloc(4)
      number.writeInt32BE(part)
      return number
    }),
  )
  const head = Buffer.alloc(5, type)
  head.writeInt32BE(body.length + 4, 1)
  return Buffer.concat([head, body])
}

const isIdle = Buffer.from('Z\0\0\0\x05I', 'latin1')
const askForPassword = message('R', 3)
const welcome = Buffer.concat([message('R', 0), isIdle])
const refusal = Buffer.concat([message('E', 'SFATAL', 'VFATAL', 'C28P01', 'Mwrong password', '')])

/** The whole messages at the start of some bytes, and what is left of them. The first one of a client has no letter. */
function split(bytes: Buffer, isFirst = false): [messages: Buffer[], rest: Buffer] {
  const messages: Buffer[] = []
  let start = 0
  for (;;) {
    const letter = isFirst ? 0 : 1
    if (bytes.length < start + letter + 4) break
    const end = start + letter + bytes.readInt32BE(start + letter)
    if (bytes.length < end) break
    messages.push(bytes.subarray(start, end))
    start = end
    if (isFirst) break
  }
  return [messages, bytes.subarray(start)]
}

/** What a client sends, a message at a time. */
async function* read(socket: Socket): AsyncGenerator<Buffer> {
  let rest: Buffer = Buffer.alloc(0)
  let isFirst = true
  for await (const bytes of socket) {
    rest = Buffer.concat([rest, bytes])
    for (;;) {
      const [messages, left] = split(rest, isFirst)
      rest = left
      if (messages.length === 0) break
      isFirst = false
      yield* messages
    }
  }
}

/** What a message is, by its letter. */
const kind = (message: Buffer | undefined) => (message ? String.fromCharCode(message[0] ?? 0) : 'X')

/**
 * Lets clients of Postgres reach the embedded database as if it were a server. It has a single session: a client has it to
 * itself from the first message of a question until the answer is whole and no transaction is open.
 */
export async function openGateway(opening: () => Promise<PGlite>, password: string) {
  /** Whether each has signed in. */
  const clients = new Map<Socket, boolean>()
  /** The schemas in which the session looks for names. Each client may have chosen others. */
  let searchPath = ''

  async function serve(socket: Socket) {
    const messages = read(socket)
    // Whoever breaks off has nothing more to say.
    const next = async (): Promise<Buffer | undefined> =>
      (await messages.next().catch(() => ({ value: undefined }))).value
    const [, searched = 'public'] = /\0search_path\0([\w, ]+)\0/.exec(String(await next())) ?? []
    socket.write(askForPassword)
    if (String((await next())?.subarray(5, -1)) !== password) return void socket.end(refusal)
    const db = await opening()
    socket.write(welcome)
    clients.set(socket, true)

    let isFailed = false
    /** Answers a message. Whether the client has more to say before it is somebody else's turn. */
    const answer = async (question: Buffer): Promise<boolean> => {
      const isEnd = ['S', 'Q'].includes(kind(question))
      if (isFailed && !isEnd) return true // until the client knows
      const [answers] = split(Buffer.from(await db.execProtocolRaw(question)))
      isFailed = !isEnd && answers.some((answer) => kind(answer) === 'E')
      // Notifications go to everybody, by `tell`. After a failure, the database is ready before it was asked to be.
      const own = answers.filter((answer) => kind(answer) !== 'A' && (isEnd || kind(answer) !== 'Z'))
      socket.write(Buffer.concat(own))
      return !own.at(-1)?.equals(isIdle)
    }

    for (let question = await next(); question && kind(question) !== 'X'; question = await next())
      await db._runExclusiveTransaction(async () => {
        if (searchPath !== searched) await db.execProtocolRaw(message('Q', `set search_path = ${searched}`))
        searchPath = searched
        while (await answer(question as Buffer)) {
          question = await next()
          if (kind(question) === 'X') return void (await db.execProtocolRaw(message('Q', 'rollback')))
        }
      })
  }

  const server = createServer((socket) => {
    clients.set(socket, false)
    socket.setNoDelay()
    socket.once('close', () => clients.delete(socket))
    serve(socket)
      .catch((error) => console.warn('A client of the database is gone:', error))
      .finally(() => socket.destroy())
  })
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  return {
    port: (server.address() as AddressInfo).port,
    /** Passes a notification on. */
    tell(channel: string, content: string) {
      for (const [client, isSignedIn] of clients) if (isSignedIn) client.write(message('A', 0, channel, content))
    },
    close() {
      server.close()
      for (const client of clients.keys()) client.destroy()
    },
  }
}
