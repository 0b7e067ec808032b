import { setTimeout as wait } from 'node:timers/promises'
import { acts } from './acts'
import { learnBook } from './acts/words'
import type { Trial } from './Trial'

export interface Findings {
  /** How many things the backend has. */
  readonly found: number
  readonly lost: readonly string[]
  readonly double: readonly string[]
  readonly wrong: readonly string[]
}

/** Holds the diary against what the backend has. */
export async function compareWithBackend(trial: Trial): Promise<Findings> {
  const { diary, learner, phones } = trial
  const once = new Set<string>()
  const found: string[] = []
  for (const act of Object.values(acts)) {
    const names = (await act.find?.(trial)) ?? []
    found.push(...names)
    if (act.isOnce) for (const name of names) once.add(name)
  }
  const lost: string[] = []
  const double: string[] = []
  for (const name of new Set([...found, ...diary.sure.keys()])) {
    const times = found.filter((other) => other === name).length
    const sure = once.has(name) ? 1 : (diary.sure.get(name) ?? 0)
    const most = diary.most.get(name) ?? 0
    if (times < sure) lost.push(`${name}: ${times} of ${sure}`)
    if (times > most && name !== 'finished a day') double.push(`${name}: ${times} instead of ${most}`)
  }
  const wrong: string[] = []
  for (const [name, values] of diary.values) {
    const answers = await Promise.all(Object.values(acts).map((act) => act.findValue?.(name, trial)))
    const value = answers.find((answer) => answer !== undefined)
    // Nobody may have got as far as choosing.
    const isKnown = value === undefined ? values.length > 1 : values.includes(value)
    if (!isKnown) wrong.push(`${name}: ${value} instead of ${values}`)
  }
  // Two phones may go on from the same status of a word.
  if (phones.length === 1)
    for (const { word, total_attempts: tries } of await learner.rows('user_word_learning_status'))
      if (tries !== found.filter((name) => name === `answered ${word}`).length) wrong.push(`${word}: ${tries} tries`)
  return { found: found.length, lost, double, wrong }
}

/** A new phone goes on with the book that was learned last, on whichever phone. */
export async function checkBook({ learner, phones }: Trial): Promise<readonly string[]> {
  const timeOf = (session: Record<string, unknown>) => new Date(String(session.created_at)).getTime()
  const sessions = await learner.rows('user_word_learning_completion_log')
  const last = sessions.toSorted((one, other) => timeOf(one) - timeOf(other)).at(-1)
  const books = await learner.rows('user_glossary_books')
  const name = String(books.find(({ id }) => id === last?.user_glossary_book_id)?.name ?? 'My Vocabulary')
  const main = await phones.at(-1)?.open('/home/glossary')
  const card = main?.getByRole('region', { name }).waitFor()
  const isLearned = await card?.then(() => true).catch(() => false)
  return isLearned ? [] : [`The new phone doesn't learn ${name}`]
}

/** A busy machine needs as long for a page. */
const patienceSeconds = 15

/** Every phone has to show the same, also one that is new, once it has asked the server. */
export async function comparePhones({ phones }: Trial): Promise<readonly string[]> {
  for (const phone of phones) await learnBook(phone, 'My Vocabulary') // each has its own
  const differences: string[] = []
  for (const path of [
    '/home/glossary',
    '/sentence-library',
    '/articleCategories',
    '/learning-library',
    '/coach/chat',
    '/study/settings',
    '/study/learning-data',
  ]) {
    let screens: readonly string[] = []
    const isSame = () => new Set(screens).size === 1
    for (let attempt = 0; attempt < 3 && !isSame(); attempt++) {
      for (const phone of phones) await phone.open(path)
      for (let second = 0; second < patienceSeconds && !isSame(); second++) {
        await wait(1000)
        screens = await Promise.all(phones.map((phone) => phone.readScreen()))
      }
    }
    if (!isSame())
      differences.push([`${path} differs`, ...screens.map((it, at) => `phone ${at}: ${it}`)].join('\n    '))
  }
  return differences
}
