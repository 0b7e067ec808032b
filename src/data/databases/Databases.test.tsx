/*
 * Runs Databases in a real browser, with its own worker, locks, messages and file storage; only
 * the page's surroundings, the clock and the network are replaced. Several instances in one page
 * play several tabs, since they compete for the same lock and the same folder. That storage
 * outlives a test, so the clean-up after each one resets the databases and then closes the tabs.
 * Tests that need broken files close the tab first, change the folder by hand and open it again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeHosts } from '#/data/network/Hosts'
import type { AppState, Device } from '#/platform/Device'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { Databases } from './Databases'

/**
 * The tabs of the running test, in the order they were opened. The clean-up empties the list.
 */
const tabs: Databases[] = []
/**
 * Shared by the tabs of this file. It moves only where a test advances it, so the time that
 * `close` gives a worker doesn't run out by itself.
 */
const clock = new FakeClock()

/** As good as a tab of its own: the browser's locks, files and messages make no difference. */
function openTab(device: Pick<Device, 'state'> = { state: 'resumed' }) {
  // The device is handed on as the same object, so a test can change its state later and the tab
  // sees it.
  const tab = new Databases({
    preferences: new FakePreferences(),
    files: new FakeFiles(),
    dictionary: { dbLanguage: 'zh_CN' },
    dictionaryPassword: 'secret',
    clock,
    hosts: new FakeHosts(clock),
    device,
    reportError: () => {},
    lostOwnData: () => {},
  })
  tabs.push(tab)
  return tab
}

/**
 * Gets the signal of the request, so that an answer can hang until the request is given up.
 */
type Answer = (signal: AbortSignal) => Response | Promise<Response>
const answerWith = (answer: Answer) =>
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => answer(signal))
/** No words come with this app: the server answers with its page. */
const page = () => new Response('<html>', { headers: { 'content-type': 'text/html' } })
beforeEach(() => void answerWith(page))

afterEach(async () => {
  answerWith(page) // a reset asks for the words again
  // Comes before the closing, because a reset opens the databases again if the test had closed
  // them. Without it the next test would find this one's words in the shared storage.
  await tabs.at(-1)?.reset()
  // Gives back the lock. A tab left open would make the next test's first tab "inUse".
  for (const tab of tabs.splice(0)) await tab.close()
  vi.unstubAllGlobals()
})

test('keeps what was written', async () => {
  const tab = openTab()
  const { wordTable } = tab.tables.dictSearchDB
  await wordTable.insertData({ dictId: '1', name: 'apple', description: 'a fruit', frq: 7 })
  await tab.tables.userDB.glossaryBookWordTable.replaceWords('book', ['pear'])
  // Ends the worker and starts another, so the answers below come from the files and not from
  // memory.
  await tab.retry()
  expect(tab.state).toMatchObject({ status: 'ready' })
  // The frequency isn't part of a found word. It is asked for separately, in the next line.
  expect(await wordTable.searchWord('apple')).toEqual({ dictId: '1', name: 'apple', description: 'a fruit' })
  expect(await wordTable.getWordFrequencies(['apple'])).toEqual(new Map([['apple', 7]]))
  expect(await tab.tables.userDB.glossaryBookWordTable.getWord('book', 'pear')).toBeDefined()
})

test('a language is there as soon as the server has it, however long its words take', async () => {
  const tab = openTab()
  await tab.open()
  expect(await tab.tables.dictLanguageDB.isExistedDbFile('zh_TW')).toBe(false)
  // The body of this answer never ends. The language can be reported only if the check doesn't
  // wait for the words themselves.
  answerWith(() => new Response(new ReadableStream()))
  expect(await tab.tables.dictLanguageDB.isExistedDbFile('zh_TW')).toBe(true)
})

test('a question that comes while they are opened anew waits for them', async () => {
  const tab = openTab()
  await tab.open()
  // The first `close` forgets the worker at once, and the second gets the same promise of its end.
  // Both then share one start, as does the question below, which comes while no tables are there.
  const reopening = Promise.all([tab.retry(), tab.retry()]) // the learner taps twice
  expect(await tab.tables.dictSearchDB.wordTable.getTotalCount()).toBe(0)
  await reopening
  expect(tab.state.status).toBe('ready')
})

/** Nothing comes until the request is broken off. */
const silence = (signal: AbortSignal) =>
  new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))

// Three ways to lose the network: the body fails while it is read, the request gets no answer at
// all, or an answer begins and no data follows. The last two end only when the request is aborted.
test.each<[string, Answer]>([
  ['breaks off', () => new Response(new ReadableStream({ pull: () => Promise.reject(new TypeError('lost')) }))],
  ['never answers', silence],
  ['falls silent', (signal) => new Response(new ReadableStream({ pull: () => silence(signal) }))],
])('says that the network is to blame when it %s during the first start, and tries again', async (_, answer) => {
  answerWith(answer)
  const tab = openTab()
  void tab.open()
  // Moves the clock by a minute at each look, so that a time limit which is set only after an
  // earlier step runs out as well.
  await expect.poll(() => clock.advance(60_000).then(() => tab.state)).toMatchObject({ failure: 'network' })
  answerWith(page)
  await tab.retry()
  expect(tab.state.status).toBe('ready')
})

test('a second tab is told at once and can take over', async () => {
  const first = openTab()
  // The first call opens the databases and with them takes the lock.
  await first.tables.userDB.glossaryBookWordTable.replaceWords('book', ['pear'])

  const second = openTab()
  const words = second.tables.userDB.glossaryBookWordTable
  await expect(words.getWords('book')).rejects.toThrow('open in another tab')
  expect(second.state.status).toBe('inUse')

  // These calls are under way when the first tab loses its worker. They may succeed or fail, but
  // each has to settle.
  const underWay = Promise.allSettled(
    Array.from({ length: 50 }, () => first.tables.dictSearchDB.wordTable.getTotalCount()),
  )
  // This call starts an attempt of its own. By the time it asks for the lock, `takeOver` has set
  // its flag, so it waits for the other tab instead of finding the lock taken. It may still fail
  // when `takeOver` closes that worker, hence `allSettled`.
  const search = Promise.allSettled([words.getWords('book')]) // the learner was still typing
  const takeOver = second.takeOver()
  // Asks once more as soon as the first search has settled, which can fall into the middle of the
  // takeover. That must not spoil the new start.
  void search.then(() => words.getWords('book'))
  await takeOver
  expect(second.state.status).toBe('ready')
  expect(await words.getWords('book')).toMatchObject([{ word: 'pear' }])
  expect(first.state.status).toBe('inUse')
  await underWay // none of them waits for ever
  // A new call tries to open them again, finds the lock with the second tab and fails at once.
  await expect(first.tables.dictSearchDB.wordTable.getTotalCount()).rejects.toThrow('open in another tab')

  await second.close()
  await first.open()
  expect(first.state.status).toBe('ready')
  await first.close()
})

test('a tab in the background leaves them to the one that is being reloaded', async () => {
  const seen = openTab()
  await seen.open()
  const device: { state: AppState } = { state: 'paused' }
  const hidden = openTab(device)
  await hidden.open()
  await seen.close()
  // The lock is free now. The hidden tab still refuses, since it was "inUse" and its device isn't
  // resumed; otherwise it would snatch the files during the reload.
  await expect(hidden.tables.dictSearchDB.wordTable.getTotalCount()).rejects.toThrow('open in another tab')
  await seen.open()
  expect(seen.state.status).toBe('ready')

  await seen.close()
  // Once the learner is back in this tab, it may ask for the lock again.
  device.state = 'resumed'
  await hidden.open()
  expect(hidden.state.status).toBe('ready')
})

test('a page that the browser keeps for the way back leaves them to the next one', async () => {
  const left = openTab()
  await left.tables.userDB.glossaryBookWordTable.replaceWords('book', ['pear'])
  // `persisted` says that the page may come back. The tab has to end its worker and release the
  // lock here, without a call to `close`.
  window.dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))

  const next = openTab()
  // The files may come free a moment after the lock, so opening is repeated until it works.
  await expect.poll(() => next.open().then(() => next.state)).toMatchObject({ status: 'ready' })
  expect(await next.tables.userDB.glossaryBookWordTable.getWords('book')).toMatchObject([{ word: 'pear' }])
  await next.close()
  // The page that was left has forgotten its worker, so this call simply starts a new one.
  expect(await left.tables.userDB.glossaryBookWordTable.getWords('book')).toMatchObject([{ word: 'pear' }])
  await left.close()
})

/** Stands before the databases' own code: a page that is closing still holds one of their files, and they lie in Safari. */
function likeSafari() {
  const files = FileSystemFileHandle.prototype as FileSystemFileHandle & { createSyncAccessHandle(): Promise<Closable> }
  const folders = FileSystemDirectoryHandle.prototype
  const { createSyncAccessHandle } = files
  const { removeEntry } = folders
  const open: Closable[] = []
  // Counted from the moment this code runs in the worker: for half a second the held file can't be
  // opened.
  const end = performance.now() + 500
  let held: string | undefined
  files.createSyncAccessHandle = async function () {
    // Tells the pool's files by their names, which consist of at least five lower-case letters or
    // digits. The first one asked for becomes the held file and stays it.
    const isOfPool = /^[a-z0-9]{5,}$/.test(this.name)
    if (isOfPool) held ??= this.name
    if (this.name === held && performance.now() < end) throw new DOMException('Invalid state', 'InvalidStateError')
    const file = await createSyncAccessHandle.call(this)
    open.push(file)
    return file
  }
  folders.removeEntry = async function (name, options) {
    // Whoever deletes the folder to get past the held file loses the others, too, and the test
    // would miss its words.
    for (const file of open) file.close() // Safari deletes open files, too
    await removeEntry.call(this, name, options)
  }
}
interface Closable {
  close(): void
}

test('waits for files that a closing page still holds, and loses none of them', async () => {
  const tab = openTab()
  await tab.tables.userDB.glossaryBookWordTable.replaceWords('book', ['pear'])
  await tab.close()
  const { Worker } = window
  const asModule = (code: string) => URL.createObjectURL(new Blob([code], { type: 'text/javascript' }))
  // The function travels as its source text, so it can use nothing from outside its own body.
  const before = asModule(`(${likeSafari})()`)
  vi.stubGlobal(
    'Worker',
    class extends Worker {
      constructor(address: URL, options: WorkerOptions) {
        // Imports are run in order, so the changed file functions are in place before the worker's
        // code begins. The address is made absolute because a relative one has no meaning inside a
        // blob.
        super(asModule(`import '${before}'; import '${new URL(address, location.href)}'`), options)
      }
    },
  )
  await tab.open()
  expect(tab.state).toMatchObject({ status: 'ready' })
  expect(await tab.tables.userDB.glossaryBookWordTable.getWords('book')).toMatchObject([{ word: 'pear' }])
})

test.each([1, 2, 5])('opens after a first start that ended when it had made %i of its files', async (count) => {
  const root = await navigator.storage.getDirectory()
  await root.removeEntry('databases', { recursive: true }).catch(() => {}) // there may be none yet
  const folder = await root.getDirectoryHandle('databases', { create: true })
  const pool = await folder.getDirectoryHandle('.opaque', { create: true })
  // Empty files, as a start leaves them that was cut off before it had written anything into them.
  for (let at = 0; at < count; at++) await pool.getFileHandle(`${at}`, { create: true })
  const tab = openTab()
  await tab.open()
  expect(tab.state).toMatchObject({ status: 'ready' })
})

// At 4096 the name at the beginning of the file survives and what follows is spoiled. At 0 the
// 2000 bytes cover the name itself, so the file can't be found by it any more.
test.each([
  ['is damaged', 4096],
  ['is lost', 0],
])('keeps what was learned when the register of the files %s', async (_, position) => {
  const tab = openTab()
  await tab.tables.userDB.glossaryBookWordTable.replaceWords('book', ['pear'])
  await tab.close()
  const folder = await (await navigator.storage.getDirectory()).getDirectoryHandle('databases')
  for await (const file of (await folder.getDirectoryHandle('.opaque')).values()) {
    if (!(file instanceof FileSystemFileHandle)) continue
    // The name of a file in the pool doesn't tell what it holds; its first bytes do.
    if (!(await (await file.getFile()).slice(0, 20).text()).startsWith('/databases.db\0')) continue
    // Without `keepExistingData` the file would begin empty, and the learner's words would be gone
    // along with the register.
    const writable = await file.createWritable({ keepExistingData: true })
    await writable.write({ type: 'write', position, data: new Uint8Array(2000).fill(0x5a) })
    await writable.close()
  }
  await tab.open()
  expect(tab.state).toMatchObject({ status: 'ready' })
  expect(await tab.tables.userDB.glossaryBookWordTable.getWord('book', 'pear')).toBeDefined()
})

test('says when nothing can be opened, and a reset helps', async () => {
  const root = await navigator.storage.getDirectory()
  await root.removeEntry('databases', { recursive: true }).catch(() => {}) // there may be none yet
  // A plain file under this name keeps the folder from being made, so every start fails until it
  // is removed.
  await root.getFileHandle('databases', { create: true }) // where a folder should be
  const tab = openTab()
  await expect(tab.tables.dictSearchDB.wordTable.getTotalCount()).rejects.toThrow()
  await tab.open()
  expect(tab.state).toMatchObject({ status: 'failed', failure: 'unknown' })
  // The tables can't be reached, so their own reset fails. The way out is to delete the entry
  // called "databases" and to open again.
  await tab.reset()
  expect(tab.state).toMatchObject({ status: 'ready', failure: undefined })
  expect(await tab.tables.dictSearchDB.wordTable.getTotalCount()).toBe(0)
})
