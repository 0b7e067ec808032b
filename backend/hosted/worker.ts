import { parentPort, workerData } from 'node:worker_threads'
import { serve } from './server'

const { port, databasePort, close } = await serve(workerData.keys, workerData.folder)
parentPort?.postMessage({ port, databasePort })
parentPort?.once('message', async () => {
  await close()
  process.exit() // ends this thread only
})
