import { logInfo } from '#/base/log'
import { DictLanguageDB } from './dictionary/DictLanguageDB'
import { DictSearchDB } from './dictionary/DictSearchDB'
import { DictWordDB } from './dictionary/DictWordDB'
import { WordLookup } from './dictionary/WordLookup'
import type { DatabaseFiles } from './engine/DatabaseFiles'
import type { Surroundings } from './engine/Surroundings'
import { SyncedDB } from './records/SyncedDB'
import { WaitingDB } from './records/WaitingDB'
import { UserDB } from './user/UserDB'

/**
 * Every database of the app, side by side with its files: in the worker of the page, or in memory in a test. What it holds
 * can be called from the page, so another store of the app only needs a field here.
 */
export class LocalDatabases {
  readonly dictSearchDB: DictSearchDB
  readonly dictWordDB: DictWordDB
  readonly dictLanguageDB: DictLanguageDB
  readonly userDB: UserDB
  readonly wordLookup: WordLookup
  readonly syncedDB: SyncedDB
  readonly waitingDB: WaitingDB

  constructor(
    private readonly files: DatabaseFiles,
    surroundings: Surroundings,
    password?: string,
    clock: { now(): number } = Date,
  ) {
    this.dictSearchDB = new DictSearchDB(files, surroundings, password)
    this.dictWordDB = new DictWordDB(files, surroundings, password)
    this.dictLanguageDB = new DictLanguageDB(files, surroundings)
    this.userDB = new UserDB(files, surroundings, clock)
    this.waitingDB = new WaitingDB(files, surroundings, clock)
    this.syncedDB = new SyncedDB(files, surroundings, this.waitingDB)
    this.wordLookup = new WordLookup(this.dictSearchDB, this.dictLanguageDB.translationTable)
  }

  /**
   * The learner's own file is small and opens at once. Of the others, what a search reads comes first: at the first start, each
   * of them has to be installed, which takes long.
   */
  async initDB(language: string) {
    logInfo(`initDB...dbLanguage:${language}`)
    await Promise.all([this.userDB.initDB(), this.dictSearchDB.initDB(), this.dictLanguageDB.initDB(language)])
    await this.dictWordDB.initDB()
  }

  /**
   * Deletes what the databases hold and begins again with the words that come with the app. What the learner shares with the
   * hosted backend stays, since it may not have arrived there yet, unless everything is to go.
   */
  async reset(language: string, isEverything = false) {
    if (isEverything) {
      await this.waitingDB.clearDB() // first, so that nothing of it is sent any more
      await this.syncedDB.clearDB()
    }
    await this.dictSearchDB.clearDB()
    await this.dictWordDB.clearDB()
    await this.dictLanguageDB.clearDB()
    await this.userDB.clearDB()
    if (isEverything) await this.files.deleteAll() // damaged files that were kept
    await this.initDB(language)
  }

  /** For a learner whom the servers know by other ids from now on. The names are pairs of an old and a new one. */
  async renameLearner(names: readonly (readonly [before: string, after: string])[]) {
    await this.waitingDB.rename(names)
    await this.syncedDB.forget(names.map(([before]) => before))
    await this.syncedDB.change(...(await this.waitingDB.getAll()))
    await this.userDB.rename(names)
  }

  /**
   * For somebody who has deleted the account.
   *
   * @param userIds by which the servers knew the learner.
   * @param owner marks the learner's rows on this device.
   */
  async forgetLearner(userIds: readonly string[], owner: string) {
    await this.waitingDB.forget(userIds) // first: it would make its changes again
    await this.syncedDB.forget(userIds)
    await this.userDB.forget(owner)
  }

  async stop() {
    this.files.stop()
  }
}
