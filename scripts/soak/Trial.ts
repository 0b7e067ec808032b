import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { TestLearner } from '../../backend/hosted/TestLearner'
import { type Backend, startBackend } from '../../backend/server'
import { Diary } from './Diary'
import { Phone } from './Phone'
import { RandomChoice } from './RandomChoice'

const hourMs = 3_600_000
const mastered = ['river', 'ticket', 'hotel', 'bread']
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

  constructor(seed: number) {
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
    const statuses = Object.fromEntries(mastered.map((word) => [word, 'done']))
    await this.learner.add({ books: { 'My Vocabulary': [...mastered, ...unseen] }, statuses })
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
  }

  async end() {
    for (const phone of this.phones) await phone.context.close().catch(() => {}) // it may be dead
    await this.#backend?.close()
  }

  async #startServer(port = 0) {
    this.#backend = await startBackend({ folder: this.folder, port })
    this.#learner = await this.#backend.seed()
  }
}
