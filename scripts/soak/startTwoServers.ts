/*
 * Relays TCP connections to two backends that share a folder, and returns a `Backend` whose
 * address is that of the relay. Faults, seeding and closing reach both servers, while whatever
 * isn't overridden comes from the first.
 */
import { once } from 'node:events'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'
import { type Backend, startBackend } from '../../backend/server'

/** Two API servers behind one address. Each connection of a phone goes to one of them by chance. */
export async function startTwoServers(folder: string, port: number): Promise<Backend> {
  const one = await startBackend({ folder })
  const other = await startBackend({ folder })
  const both = [one, other] as const
  const ends = new Set<Socket>()
  const door = createServer((phone) => {
    // Drawn apart from the trial's seed, so the same seed can meet the servers in another order. A
    // connection stays with its server until it closes.
    const server = connect(Number(new URL((Math.random() < 0.5 ? one : other).url).port), '127.0.0.1')
    for (const end of [phone, server]) {
      ends.add(end)
      end.on('error', () => {}) // "close" follows
      // When either end closes, the other must go too: `pipe` doesn't pass on a broken connection.
      end.once('close', () => {
        ends.delete(end)
        phone.destroy()
        server.destroy()
      })
    }
    phone.pipe(server).pipe(phone)
  })
  door.listen(port, '127.0.0.1')
  await once(door, 'listening')
  return {
    ...one,
    url: `http://localhost:${(door.address() as AddressInfo).port}`,
    behave(address, behaviour) {
      const repairs = both.map((server) => server.behave(address, behaviour))
      return () => {
        for (const repair of repairs) repair()
      }
    },
    async seed(seed) {
      await other.seed() // its new phones are the same learner's
      return one.seed(seed)
    },
    async close() {
      // Closing the door only refuses new connections, so the open ones are ended here.
      for (const end of ends) end.destroy()
      door.close()
      await Promise.all(both.map((server) => server.close()))
    },
  }
}
