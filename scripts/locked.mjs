import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const lock = join(import.meta.dirname, '../.setup-lock')

/** Only one set-up at a time: `npm start` and `npm test` may be started together. */
export async function locked(work) {
  for (let attempt = 0; ; attempt++) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' })
      break
    } catch {
      try {
        process.kill(Number(readFileSync(lock, 'utf8')) || process.pid, 0) // throws when that process is gone
        if (attempt === 0) console.log(`Another set-up is at work. If none is, delete ${lock}`)
        await new Promise((done) => setTimeout(done, 300))
      } catch {
        rmSync(lock, { force: true })
      }
    }
  }
  const unlock = () => rmSync(lock, { force: true })
  process.once('exit', unlock)
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit(1))
  try {
    await work()
  } finally {
    unlock()
  }
}
