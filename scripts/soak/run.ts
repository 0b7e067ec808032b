// No answer of a learner is ever lost, and none counts twice: a robot learns with the real app in real browsers while all
// kinds of things go wrong. What the screen has acknowledged must then be in the backend, once, and every phone must show the
// same. `npm run soak -- [minutes] [first seed] [only these faults, such as tunnel,kill]`; with SERVERS=2, the phones have two API
// servers on one Postgres.
import { rmSync } from 'node:fs'
import { ensureApp } from '../../backend/build'
import { startPostgres } from '../startPostgres'
import { type Result, runTrial } from './runTrial'
import { Trial } from './Trial'

const [minutes = '10', firstSeed = '1', onlyFaults] = process.argv.slice(2)
const tell = ({ acts, faults, found, lost, double, wrong }: Result) =>
  `${acts} acts, ${faults} faults, ${found} found, ${lost.length} lost, ${double.length} double, ${wrong.length} wrong`

const results: Result[] = []
function finish() {
  const sum = (count: (result: Result) => number) => results.reduce((total, result) => total + count(result), 0)
  const lists = (['lost', 'double', 'wrong'] as const).map((kind) => `${sum((it) => it[kind].length)} ${kind}`)
  console.log(
    `${results.length} runs, ${sum((it) => it.acts)} acts, ${sum((it) => it.faults)} faults, ${lists.join(', ')}`,
  )
  process.exit(results.length > 0 && sum((it) => it.lost.length + it.double.length + it.wrong.length) === 0 ? 0 : 1)
}

console.error = () => {} // the server complains of each fault
await ensureApp()
const postgres = process.env.SERVERS === '2' ? await startPostgres() : undefined
if (postgres) process.env.TAVRINO_DATABASE_URL = postgres.url
const end = Date.now() + Number(minutes) * 60_000
for (let seed = Number(firstSeed); Date.now() < end; seed++) {
  const trial = new Trial(seed, postgres !== undefined)
  try {
    const result = await runTrial(trial, onlyFaults?.split(','))
    results.push(result)
    console.log(`seed ${seed}: ${tell(result)}`)
    const faulty = (['lost', 'double', 'wrong'] as const).flatMap((kind) =>
      result[kind].map((it) => `  ${kind}: ${it}`),
    )
    if (faulty.length > 0) console.log(`${faulty.join('\n')}\n${trial.diary}`)
  } catch (error) {
    console.log(`seed ${seed} broke off: ${(error as Error).message.split('\n')[0]}\n${trial.diary}`)
  } finally {
    await trial.end()
    rmSync(trial.folder, { recursive: true, force: true, maxRetries: 9 }) // a browser may still be writing
  }
}
await postgres?.close()
finish()
