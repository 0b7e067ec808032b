/*
 * Runs in the browser: it sets up the app's databases with fake preferences, files and hosts, and
 * offers them on window to the script that drives the page. open() has to finish before search(),
 * since both share the one variable below.
 */
import { Databases } from '#/data/databases/Databases'
import { FakeHosts } from '#/data/network/Hosts'
import { BrowserClock } from '#/platform/BrowserClock'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { measure } from './measure'

/** What `run.ts` calls in the browser. */
export interface Bench {
  open(password: string): Promise<number>
  search(prefixes: readonly string[]): ReturnType<typeof measure>
}

/**
 * As long as this is undefined, search() doesn't fail: it would measure calls that return
 * undefined at once.
 */
let databases: Databases | undefined

const bench: Bench = {
  async open(dictionaryPassword) {
    databases = new Databases({
      preferences: new FakePreferences(),
      files: new FakeFiles(),
      dictionary: { dbLanguage: 'en_US' },
      dictionaryPassword,
      clock: new BrowserClock(),
      hosts: new FakeHosts(),
      device: { state: 'resumed' },
      reportError: () => {},
      lostOwnData: () => {},
    })
    // The count is asked of the table itself, so the caller's time includes the wait for its
    // answer.
    return databases.tables.dictSearchDB.wordTable.getTotalCount()
  },
  /** From the page into the worker and back, as a keystroke goes. */
  search: async (prefixes) =>
    measure(prefixes, async (prefix) => databases?.tables.dictSearchDB.wordTable.searchWordsByName(prefix)),
}

Object.assign(window, { bench })
