// A thread doesn't inherit what lets the main one read TypeScript.
import { tsImport } from 'tsx/esm/api'

await tsImport('./worker.ts', import.meta.url)
