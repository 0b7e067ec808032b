// No answer of a learner is ever lost, and none counts twice: a robot learns with the real app in real browsers while all
// kinds of things go wrong. What the screen has acknowledged must then be in the backend, once, and every phone must show the
// same. `npm run soak -- [minutes] [first seed] [only these faults, such as tunnel,kill]`
import { rmSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import { ensureApp } from '../../backend/build'
import { acts } from './acts'
import { comparePhones, compareWithBackend, type Findings } from './compare'
import { faults } from './faults'
import type { Phone } from './Phone'
import { Trial } from './Trial'

const [minutes = '10', firstSeed = '1', onlyFaults] = process.argv.slice(2)
const stepCount = 25

interface Result extends Findings {
  readonly acts: number
  readonly faults: number
}

async function torture(trial: Trial): Promise<Result> {
  const { random, diary, phones } = trial
  // Made before anything happens, so that the same seed always tries the same.
  const plan = Array.from({ length: stepCount }, () => ({
    act: random.oneOf(['learn', 'learn', 'collect', 'change', ...Object.keys(acts)]),
    fault: random.happens(0.6) ? random.oneOf(onlyFaults?.split(',') ?? Object.keys(faults)) : undefined,
    afterMs: random.upTo(4000),
  }))
  const attempt = async (name: string, phone: Phone, work: ((phone: Phone) => Promise<unknown>) | undefined) => {
    diary.note(`${name}, phone ${phone.number}`)
    try {
      await work?.(phone)
    } catch (error) {
      const shown = await phone.page
        .locator('body')
        .innerText({ timeout: 500 })
        .catch(() => '')
      diary.note(
        `  ${name} ended: ${(error as Error).message.split('\n')[0]} "${shown.replaceAll(/\s+/g, ' ').slice(0, 200)}"`,
      )
    }
  }
  await trial.start()
  for (const { act, fault, afterMs } of plan) {
    const phone = random.oneOf(phones)
    const goWrong = async (fault: string) => {
      await wait(afterMs)
      await attempt(`FAULT ${fault}`, phone, faults[fault])
    }
    await Promise.all([attempt(act, phone, acts[act]?.do), fault && goWrong(fault)])
    if (random.happens(0.4)) await trial.repair()
    const back = phone.page.getByRole('button', { name: 'Back' })
    if (random.happens(0.7)) await back.click({ timeout: 1000 }).catch(() => {}) // it may be home already
  }
  await trial.repair()
  diary.note('All is well again, and the app is opened once more.')
  for (const phone of phones) await phone.open('/')
  let findings = await compareWithBackend(trial)
  for (let second = 0; second < 20 && findings.lost.length + findings.wrong.length > 0; second++) {
    await wait(1000)
    findings = await compareWithBackend(trial)
  }
  await trial.addPhone()
  return {
    acts: [...diary.sure.values()].reduce((sum, times) => sum + times, 0),
    faults: plan.filter(({ fault }) => fault).length,
    ...findings,
    wrong: [...findings.wrong, ...(await comparePhones(trial))],
  }
}

const tell = ({ acts, faults, found, lost, double, wrong }: Result) =>
  `${acts} acts, ${faults} faults, ${found} found, ${lost.length} lost, ${double.length} double, ${wrong.length} wrong`

const results: Result[] = []
function finish() {
  const sum = (count: (result: Result) => number) => results.reduce((total, result) => total + count(result), 0)
  const lists = (['lost', 'double', 'wrong'] as const).map((kind) => `${sum((it) => it[kind].length)} ${kind}`)
  console.log(
    `${results.length} runs, ${sum((it) => it.acts)} acts, ${sum((it) => it.faults)} faults, ${lists.join(', ')}`,
  )
  process.exit(results.length > 0 && sum((it) => it.lost.length + it.double.length) === 0 ? 0 : 1)
}

await ensureApp()
const end = Date.now() + Number(minutes) * 60_000
for (let seed = Number(firstSeed); Date.now() < end; seed++) {
  const trial = new Trial(seed)
  try {
    const result = await torture(trial)
    results.push(result)
    console.log(`seed ${seed}: ${tell(result)}`)
    const faulty = (['lost', 'double', 'wrong'] as const).flatMap((kind) =>
      result[kind].map((it) => `  ${kind}: ${it}`),
    )
    if (faulty.length > 0) console.log(`${faulty.join('\n')}\n${trial.diary}`)
  } catch (error) {
    console.log(`seed ${seed} broke off: ${(error as Error).message.split('\n')[0]}`)
  } finally {
    await trial.end()
    rmSync(trial.folder, { recursive: true, force: true, maxRetries: 9 }) // a browser may still be writing
  }
}
finish()
