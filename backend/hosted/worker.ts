import { once } from 'node:events'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { parentPort, workerData } from 'node:worker_threads'
import { createAdaptorServer } from '@hono/node-server'
import { hostedServer } from './server'

const { keys, folder } = workerData
const hosted = hostedServer(keys, folder)
const server = createAdaptorServer({ fetch: hosted.fetch as never }) as Server
server.listen(0, '127.0.0.1')
await once(server, 'listening')
parentPort?.postMessage((server.address() as AddressInfo).port)

parentPort?.once('message', async () => {
  server.close()
  server.closeAllConnections()
  await hosted.close()
  process.exit() // ends this thread only
})
