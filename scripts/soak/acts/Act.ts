import { setTimeout as wait } from 'node:timers/promises'
import type { Locator } from 'playwright'
import { ask, signIn } from '../../../backend/ask'
import type { Value } from '../Diary'
import type { Phone } from '../Phone'
import type { Trial } from '../Trial'

/** Something that learners do and that must not get lost. */
export interface Act {
  /** Does it on a phone, and notes in the diary what the screen acknowledges. */
  do(phone: Phone): Promise<void>
  /** What the backend has of it, under the names in the diary: one for each time. */
  find?(trial: Trial): Promise<readonly string[]>
  /** What the learner has chosen, as the backend has it. */
  findValue?(name: string, trial: Trial): Promise<Value | undefined>
  /** However often a phone in a tunnel asks for it again, it counts once. */
  isOnce?: boolean
}

export type Acts = Readonly<Record<string, Act>>

/** Each phone has its own: which of two changes is the last one is another question. */
export const ownOf = (phone: Phone, names: readonly string[]) =>
  phone.trial.random.oneOf(names.filter((_, at) => at % 2 === phone.number % 2))

/** Turns something on or off. A screen that stays as it was hasn't said which. */
export async function toggle(
  phone: Phone,
  name: string,
  control: Locator,
  tap = () => control.click(),
  read = () => control.evaluate((element: HTMLInputElement) => element.checked ?? element.ariaPressed === 'true'),
) {
  await control.waitFor()
  await phone.choose(name, [false, true], async () => {
    const wasOn = await read()
    await tap()
    for (let attempt = 0; attempt < 60; attempt++) {
      await wait(100)
      if ((await read()) !== wasOn) return !wasOn
    }
    throw new Error('Nothing has changed')
  })
}

interface Listed {
  id: string
  name: string
  title: string
  shareInfo?: { password: string | null } | null
}

/** Asks the server as the learner, without the app. */
export async function askServer({ backend }: Trial, method: 'GET' | 'POST', address: string, json?: object) {
  return (await ask(backend, method, address, { token: await signIn(backend, 'robot'), json })).result
}

export async function readList(trial: Trial, address: string): Promise<readonly Listed[]> {
  return ((await askServer(trial, 'GET', address)) as { records: Listed[] }).records
}
