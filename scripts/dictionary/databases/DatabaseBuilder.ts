import { type ChildProcess, fork } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import type { DatabaseFile } from '../files.ts'
import type { Entry } from '../words/entries.ts'
import type { Job, Result } from './worker.ts'

const ask = (worker: ChildProcess, job: Job) =>
  new Promise<Result>((resolve, reject) => {
    const stop = () => reject(new Error(`${job.file.file} can't be built`)) // the worker has printed why
    worker.once('exit', stop)
    worker.once('message', (result: Result) => {
      worker.off('exit', stop)
      resolve(result)
    })
    worker.send(job)
  })

/** Builds databases side by side. Its processes start at once, so that they are ready when the entries are. */
export class DatabaseBuilder {
  readonly #workers: ChildProcess[]

  constructor(private readonly folder: string) {
    const count = Math.min(availableParallelism(), 6)
    this.#workers = Array.from({ length: count }, () => fork(new URL('./worker.ts', import.meta.url)))
  }

  /** Builds and checks all files, in this order as far as there are processes, and tells of each that is finished. */
  async build(files: DatabaseFile[], entries: Entry[], onFile: (result: Result) => void) {
    const entriesFile = join(this.folder, 'entries.json')
    writeFileSync(entriesFile, JSON.stringify(entries))
    const waiting = [...files]
    const results = new Map<DatabaseFile, Result>()
    const work = async (worker: ChildProcess) => {
      for (let file = waiting.shift(); file; file = waiting.shift()) {
        const result = await ask(worker, { file, entriesFile, folder: this.folder })
        results.set(file, result)
        onFile(result)
      }
      worker.disconnect()
    }
    await Promise.all(this.#workers.map(work))
    return files.flatMap((file) => results.get(file) ?? [])
  }
}
