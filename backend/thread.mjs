// A thread doesn't inherit what lets the main one read TypeScript.
import { workerData } from 'node:worker_threads'
import { tsImport } from 'tsx/esm/api'

await tsImport(workerData.script, import.meta.url)
