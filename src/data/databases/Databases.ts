import type { Clock } from '#/base/Clock'
import { appLogger, type LogEntry, logHandle } from '#/base/log'
import { Store } from '#/base/Store'
import type { Hosts } from '#/data/network/Hosts'
import type { Device } from '#/platform/Device'
import { isBusy } from '#/platform/FileError'
import { endWorker, onPutAside } from '#/platform/putAside'
import { later, type Remote, remote, serve } from '#/platform/remote'
import { classifyInitFailure, estimateStorage, type FailureKind } from './engine/classifyInitFailure'
import type { Surroundings } from './engine/Surroundings'
import type { LocalDatabases } from './LocalDatabases'
import { StarterFiles } from './StarterFiles'

export type { FailureKind }

interface State {
  readonly status: 'opening' | 'ready' | 'inUse' | 'failed'
  /** Why it failed. */
  readonly failure?: FailureKind
  /** How much of the first words has come, from 0 to 1, while they are on their way. */
  readonly progress?: number
}

interface App extends Pick<Surroundings, 'preferences' | 'files' | 'reportError' | 'lostOwnData'> {
  /** The learner's dictionary language. */
  readonly dictionary: { readonly dbLanguage: string }
  readonly dictionaryPassword: string
  readonly clock: Pick<Clock, 'after'>
  readonly hosts: Pick<Hosts, 'of'>
  readonly device: Pick<Device, 'state'>
}

/** What the worker can ask of the page. */
export interface Page extends Surroundings {
  log(level: LogEntry['level'], text: string): void
  getDictionaryPassword(): string
}

const folder = 'databases'
/** How long a worker gets to finish what it is writing. After that it ends as when the app is closed, which harms no file. */
const finishMs = 8000
/** Longer than that. A tab that hasn't answered by then doesn't listen. */
const takeOverMs = 20_000
/** The databases belong to one tab at a time. Answers with how to give them back, or with nothing when they are taken. */
async function acquire(isTakingOver: boolean): Promise<(() => void) | undefined> {
  const options = isTakingOver ? { signal: AbortSignal.timeout(takeOverMs) } : { ifAvailable: true }
  return new Promise((resolve) => {
    navigator.locks
      .request(folder, options, (lock) => {
        if (lock) return new Promise<void>((release) => resolve(release))
        resolve(undefined)
      })
      .catch(() => resolve(undefined))
  })
}

/**
 * The page's way to its databases, which lie in a worker. They are opened by `open` or by the first call of one of their
 * `tables`. Only one tab can have them: in a second one all calls fail and the status is "inUse" until the learner takes
 * them over.
 */
export class Databases extends Store<State> {
  readonly tables: Remote<LocalDatabases> = later(() => this.#tables ?? this.#start())
  #tables: Remote<LocalDatabases> | undefined
  #started: Promise<Remote<LocalDatabases>> | undefined
  #opened: Promise<void> | undefined
  #close: (() => Promise<void>) | undefined
  #closed: Promise<void> = Promise.resolve()
  #turn = 0
  #isTakingOver = false

  readonly #starterFiles: StarterFiles

  constructor(private readonly app: App) {
    super({ status: 'opening' })
    const onProgress = (progress?: number) => this.update({ progress })
    this.#starterFiles = new StarterFiles(app.clock, app.hosts.of(location.href), app.dictionaryPassword, onProgress)
  }

  /** Ends when everything is open, or when the status says why it isn't. */
  async open() {
    await this.#start().catch(() => {})
    await this.#opened
  }

  /** "Use it here": the other tab closes its databases. */
  async takeOver() {
    const channel = new BroadcastChannel(folder)
    channel.postMessage('close')
    channel.close()
    // Whoever asks for a word in this moment takes them over as well, and doesn't find them taken.
    this.#isTakingOver = true
    await this.#started?.catch(() => {})
    await this.close() // a worker of this tab that found the files taken
    await this.#start().catch(() => {})
    this.#isTakingOver = false
    await this.#opened
  }

  async retry() {
    await this.close()
    await this.open()
  }

  /** Frees the files. The next call opens them again. */
  close(): Promise<void> {
    if (this.#close) this.#closed = this.#close()
    return this.#closed
  }

  /** Begins again with the words that come with the app. @param isEverything also forgets what the learner's backend keeps. */
  async reset(isEverything = false) {
    try {
      await this.tables.reset(this.app.dictionary.dbLanguage, isEverything)
      this.update({ status: 'ready', failure: undefined })
    } catch (error) {
      if (this.state.status === 'inUse') throw error
      logHandle(error, 'The databases can only be deleted all at once')
      await this.close()
      await (await navigator.storage.getDirectory()).removeEntry(folder, { recursive: true })
      await this.open()
      if (this.state.status !== 'ready') throw error
    }
  }

  #start(): Promise<Remote<LocalDatabases>> {
    if (!this.#started) {
      const started = this.#startWorker()
      this.#started = started
      started.catch(() => {
        this.#started = undefined // the other tab may be gone at the next call
      })
    }
    return this.#started
  }

  /**
   * They may be free only because the tab that has them is being reloaded. What waits in a tab that nobody sees waits until
   * the learner comes back to it.
   */
  get #isLeftToOthers() {
    return this.state.status === 'inUse' && !this.#isTakingOver && this.app.device.state !== 'resumed'
  }

  async #startWorker(): Promise<Remote<LocalDatabases>> {
    await this.#closed // else this tab's own lock would pass for that of another one
    const release = this.#isLeftToOthers ? undefined : await acquire(this.#isTakingOver)
    if (!release) {
      this.update({ status: 'inUse' })
      throw new Error('The databases are open in another tab')
    }
    const worker = new Worker(new URL('./Databases.worker.ts', import.meta.url), { type: 'module' })
    const channel = new BroadcastChannel(folder)
    const tables = remote<LocalDatabases>(worker)
    serve(worker, this.#page())
    const turn = ++this.#turn
    const forget = () => {
      this.#close = undefined
      this.#tables = undefined
      this.#started = undefined
      this.#turn++
      channel.close()
    }
    const end = () => {
      stopListening()
      endWorker(worker, 'The databases were closed')
      release()
    }
    const stopListening = onPutAside(() => {
      if (turn === this.#turn) forget()
      end()
    })
    this.#close = async () => {
      forget()
      const stopped = tables.stop().catch(() => {}) // it never started
      await Promise.race([stopped, new Promise<void>((late) => this.app.clock.after(finishMs, late))])
      end()
    }
    channel.onmessage = () => {
      this.update({ status: 'inUse' }) // first, for those whose calls fail now
      void this.close()
    }
    worker.onerror = () => turn === this.#turn && this.update({ status: 'failed', failure: 'unknown' })
    this.#opened = this.#openAll(tables, turn)
    this.#tables = tables
    return tables
  }

  async #openAll(tables: Remote<LocalDatabases>, turn: number) {
    this.update({ status: 'opening', failure: undefined })
    try {
      await tables.initDB(this.app.dictionary.dbLanguage)
      this.update({ status: 'ready' })
      void navigator.storage.persist().catch(() => {}) // else the browser may delete them when the phone runs full
    } catch (error) {
      const failure = classifyInitFailure(error, await estimateStorage())
      if (turn !== this.#turn) return // closed meanwhile
      logHandle(error, 'The databases could not be opened')
      if (!isBusy(error)) return this.update({ status: 'failed', failure })
      this.update({ status: 'inUse' })
      await this.close() // the other page may be gone at the next call
    }
  }

  #page(): Page {
    const { preferences, files, reportError, lostOwnData } = this.app
    return {
      preferences,
      files,
      reportError,
      hasStarter: (fileName) => this.#starterFiles.has(fileName),
      loadStarter: (fileName) => this.#starterFiles.load(fileName),
      lostOwnData,
      log: (level, text) => appLogger.write(level, text),
      getDictionaryPassword: () => this.app.dictionaryPassword,
    }
  }
}
