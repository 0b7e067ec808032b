import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { ask, readUser, signIn } from '../../backend/ask'
import type { TestLearner } from '../../backend/hosted/TestLearner'
import { type Backend, startBackend } from '../../backend/server'
import { generateMd5 } from '../../src/base/digests'
import { Diary } from './Diary'
import { Phone } from './Phone'
import { RandomChoice } from './RandomChoice'
import { startTwoServers } from './startTwoServers'

const hourMs = 3_600_000
const mastered = ['river', 'ticket', 'hotel', 'bread']
/** Of another book, and due whichever one is learned. */
const kitchen = ['soup', 'salt', 'rice', 'bowl', 'cup', 'oven']
const unseen = [
  'cat',
  'dog',
  'bird',
  'horse',
  'monkey',
  'rabbit',
  'tiger',
  'apple',
  'book',
  'school',
  'water',
  'house',
  'friend',
]

/** A learner with phones and a server, all of which can fail. The same seed does the same things. */
export class Trial {
  readonly folder = mkdtempSync(join(tmpdir(), 'tavrino-soak-'))
  readonly random: RandomChoice
  readonly diary = new Diary(this)
  readonly phones: Phone[] = []
  /** The phones begin an hour behind the server, in a zone where the day is nearly over. */
  readonly midnight = Math.ceil(Date.now() / hourMs) * hourMs - hourMs
  readonly timezone: string
  #shiftMs = -hourMs
  #backend: Backend | undefined
  #learner: TestLearner | undefined
  #repairs: (() => void)[] = []
  /** The learner's id at the API. */
  learnerId = ''
  /** Uses the learner's phones now and then. */
  readonly friend = { email: 'ben@example.com', password: 'secret', userId: '' }

  constructor(
    seed: number,
    private readonly hasTwoServers: boolean,
  ) {
    this.random = new RandomChoice(seed)
    const west = ((this.midnight / hourMs + 11) % 24) - 11
    this.timezone = `Etc/GMT${west < 0 ? '' : '+'}${west}`
  }

  /** The phones' time. */
  now(): number {
    return Date.now() + this.#shiftMs
  }

  get backend(): Backend {
    if (!this.#backend) throw new Error('The server is away')
    return this.#backend
  }

  get learner(): TestLearner {
    if (!this.#learner) throw new Error('There is no learner yet')
    return this.#learner
  }

  async start() {
    await this.#startServer()
    const yesterday = new Date(this.now() - 24 * hourMs)
    const statuses = Object.fromEntries([
      ...mastered.map((word) => [word, { learning_status: 'done', interval_days: 38, next_review_at: null }]),
      ...kitchen.map((word) => [word, { learning_status: 'reviewing', interval_days: 1, next_review_at: yesterday }]),
    ])
    const books = { 'My Vocabulary': [...mastered, ...unseen], Kitchen: kitchen, 'Trip 0': [], 'Trip 1': [] }
    await this.learner.add({ books, statuses })
    this.learnerId = (await readUser(this.backend, await signIn(this.backend))).id
    await this.#addFriend()
    await this.addPhone()
  }

  async addPhone(): Promise<void> {
    const phone = new Phone(this, this.phones.length)
    this.phones.push(phone)
    await phone.start()
  }

  async moveClocks(ms: number) {
    this.#shiftMs += ms
    for (const phone of this.phones) await phone.context.clock.setSystemTime(this.now())
  }

  async restartServer(pauseMs: number) {
    const port = Number(new URL(this.backend.url).port)
    await this.backend.close()
    await wait(pauseMs)
    await this.#startServer(port)
  }

  /** Has the server treat these requests so until the next repair. */
  spoil(...[address, behaviour]: Parameters<Backend['behave']>) {
    this.#repairs.push(this.backend.behave(address, behaviour))
  }

  async repair() {
    for (const repair of this.#repairs.splice(0)) repair()
    for (const phone of this.phones) await phone.setNetwork('fine')
    await this.moveClocks(0) // one may be wrong
  }

  async end() {
    for (const phone of this.phones) await phone.context.close().catch(() => {}) // it may be dead
    await this.#backend?.close()
  }

  async #addFriend() {
    const { backend, friend } = this
    const { email } = friend
    const getCode = async () => {
      await ask(backend, 'POST', '/v1/user/sendEmailCode', { form: { email } })
      const codes = await backend.db.sql<{ code: string }[]>`select code from email_codes where email = ${email}`
      return codes[0]?.code ?? ''
    }
    const login = await ask(backend, 'POST', '/v1/user/emailLogin', { form: { email, code: await getCode() } })
    const { token } = login.result as { token: string }
    const form = { email, code: await getCode(), password: generateMd5(friend.password) }
    await ask(backend, 'POST', '/v1/user/reset/password', { token, form })
    // An account in which nothing was done would go on with what was done on the phone.
    await ask(backend, 'POST', '/v1/learn/article/category/create', { token, json: { name: 'Songs' } })
    friend.userId = (await readUser(backend, token)).supabaseUserId
  }

  async #startServer(port = 0) {
    const { folder } = this
    this.#backend = await (this.hasTwoServers ? startTwoServers(folder, port) : startBackend({ folder, port }))
    this.#learner = await this.#backend.seed()
  }
}
