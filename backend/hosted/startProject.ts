import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import { settings } from '../settings'
import type { HostedKeys } from './server'

/** A hosted project: the real one, or the one that runs here. */
export interface HostedProject extends HostedKeys {
  readonly url: string
  /** Its Postgres, with the right to everything. */
  readonly databaseUrl: string
  /** Only of one that was started here. */
  close?(): Promise<void>
}

/**
 * Starts a hosted project of our own in a thread, since a database that opens keeps its thread busy for seconds.
 * Without a folder its data lives in memory. Two on one folder would lose each other's rows.
 *
 * @param serverUrl of a Postgres that has the data instead, and may have them for several of these.
 */
export async function startProject(folder?: string, serverUrl?: string): Promise<HostedProject> {
  const keys: HostedKeys = { publicKey: settings.TAVRINO_DATA_KEY, secretKey: `sb_secret_${randomUUID()}` }
  const worker = new Worker(new URL('./worker.mjs', import.meta.url), {
    workerData: { keys, folder, databaseUrl: serverUrl },
  })
  worker.once('exit', (code) => {
    if (code !== 0) process.exit(code) // without its database, nothing works
  })
  const [{ port, databasePort }] = await once(worker, 'message')
  return {
    ...keys,
    url: `http://127.0.0.1:${port}`,
    databaseUrl:
      serverUrl ??
      `postgres://api:${keys.secretKey}@127.0.0.1:${databasePort}/postgres?prepare=false&max=4&connect_timeout=0`,
    async close() {
      const ended = once(worker, 'exit')
      worker.postMessage('close')
      await ended
    },
  }
}
