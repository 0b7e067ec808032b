import { parentPort, workerData } from 'node:worker_threads'
import { serve, serveOn } from './server'

const { keys, folder, databaseUrl } = workerData
const { close, ...ports } = databaseUrl ? await serveOn(databaseUrl, keys, folder) : await serve(keys, folder)
parentPort?.postMessage(ports)
parentPort?.once('message', async () => {
  await close()
  process.exit() // ends this thread only
})
