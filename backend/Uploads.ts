import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, renameSync, writeFileSync } from 'node:fs'
import { extname, join } from 'node:path'

/** The files that learners sent, each named by its content, so that the same one is kept once. */
export class Uploads {
  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true })
  }

  /** The name under which the file is kept. */
  save(originalName: string, bytes: Uint8Array): string {
    const ending = extname(originalName).toLowerCase()
    const hash = createHash('sha256').update(bytes).digest('hex')
    const name = hash + (/^\.[a-z0-9]{1,8}$/.test(ending) ? ending : '')
    const file = join(this.folder, name)
    if (!existsSync(file)) {
      writeFileSync(`${file}.new`, bytes)
      renameSync(`${file}.new`, file)
    }
    return name
  }

  find(hash: string): string | undefined {
    return readdirSync(this.folder).find((name) => name.replace(/\..*/, '') === hash && !name.endsWith('.new'))
  }
}
