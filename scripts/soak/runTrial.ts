/*
 * Runs one trial from its seed to its findings. A plan is drawn first, then each step lets a
 * random phone do its act while the planned fault, if there is one, strikes the same phone. Errors
 * in a step become notes in the diary and don't end the trial. After a last repair the phones go
 * home, the backend is held against the diary, and a new phone joins for the checks that need one.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { acts } from './acts'
import { checkBook, comparePhones, compareWithBackend, type Findings } from './compare'
import { faults } from './faults'
import type { Phone } from './Phone'
import type { Trial } from './Trial'

const stepCount = 25

export interface Result extends Findings {
  /**
   * The sum of what the diary holds as sure, not the number of steps in the plan.
   */
  readonly acts: number
  readonly faults: number
}

/** Lets the robot learn while one thing after the other goes wrong, and tells what became of it. */
export async function runTrial(trial: Trial, kinds: readonly string[] = Object.keys(faults)): Promise<Result> {
  const { random, diary, phones } = trial
  // Made before anything happens, so that the same seed always tries the same.
  const plan = Array.from({ length: stepCount }, () => ({
    act: random.oneOf(['learn', 'learn', 'collect', 'change', ...Object.keys(acts)]),
    fault: random.happens(0.6) ? random.oneOf(kinds) : undefined,
    afterMs: random.upTo(4000),
  }))
  // An error in the work becomes a note and `false`, so the step goes on. A kind of fault that
  // `faults` doesn't know has no work: it is noted and does nothing.
  const attempt = async (name: string, phone: Phone, work: ((phone: Phone) => Promise<unknown>) | undefined) => {
    diary.note(`${name}, phone ${phone.number}`)
    try {
      await work?.(phone)
      return true
    } catch (error) {
      const [reason] = (error as Error).message.split('\n')
      diary.note(`  ${name} ended: ${reason} "${(await phone.readScreen()).slice(0, 200)}"`)
      return false
    }
  }
  const comeHome = async (phone: Phone) => {
    await phone.takeBack()
    if (phone.isLent) await phone.lend(trial.friend) // for what the friend's tunnels have left there
    await phone.takeBack()
    await phone.open('/')
  }
  await trial.start()
  for (const { act, fault, afterMs } of plan) {
    const phone = random.oneOf(phones)
    const goWrong = async (fault: string) => {
      await wait(afterMs)
      await attempt(`FAULT ${fault}`, phone, faults[fault])
    }
    const doAct = async () => {
      await phone.takeBack()
      await acts[act]?.do(phone)
    }
    // The step ends when both have ended. Without a fault the second entry is undefined, which
    // `Promise.all` takes as done.
    await Promise.all([attempt(act, phone, doAct), fault && goWrong(fault)])
    // Otherwise a lasting fault goes on into the next steps, where others can join it.
    if (random.happens(0.4)) await trial.repair()
    const back = phone.page.getByRole('button', { name: 'Back' })
    if (random.happens(0.7)) await back.click({ timeout: 1000 }).catch(() => {}) // it may be home already
  }
  await trial.repair()
  diary.note('All is well again, and the app is opened once more.')
  for (const phone of phones)
    for (let tries = 0; tries < 3 && !(await attempt('home', phone, comeHome)); tries++) await wait(1000)
  let findings = await compareWithBackend(trial)
  // What is still on its way gets up to 60 more looks, a second apart. A double alone doesn't
  // prolong this.
  for (let second = 0; second < 60 && findings.lost.length + findings.wrong.length > 0; second++) {
    await wait(1000)
    findings = await compareWithBackend(trial)
  }
  // Not before the last comparison, which checks the tries of words only while there is a single
  // phone; `checkBook` then takes the last phone for the new one.
  await trial.addPhone()
  return {
    acts: [...diary.sure.values()].reduce((sum, times) => sum + times, 0),
    faults: plan.filter(({ fault }) => fault).length,
    ...findings,
    wrong: [...findings.wrong, ...(await checkBook(trial)), ...(await comparePhones(trial))],
  }
}
