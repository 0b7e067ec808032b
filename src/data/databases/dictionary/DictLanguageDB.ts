import { logError } from '#/base/log'
import type { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import { DictionaryFile } from './DictionaryFile'
import { DictTranslationTable } from './DictTranslationTable'
import { languageFile } from './fileNames'
import { supportedLanguages } from './supportedLanguages'
import { translation } from './tables'

const ownLanguage = 'en_US'
const tag = 'DictLanguageDB'

/** The dictionary in the learner's own language, a file for each. */
export class DictLanguageDB {
  readonly translationTable = new DictTranslationTable((language) => this.#fileOf(language))
  readonly #files = new Map<string, DictionaryFile>()

  constructor(
    private readonly files: DatabaseFiles,
    private readonly surroundings: Surroundings,
  ) {}

  initDB(language: string): Promise<void> {
    return this.#fileOf(language).initDB()
  }

  /** Deletes the files of all languages. */
  async clearDB() {
    for (const language of [...Object.keys(supportedLanguages), ownLanguage]) await this.#fileOf(language).clearDB()
  }

  getVersion(language: string): Promise<number> {
    return this.#fileOf(language).getVersion()
  }

  isUpgrade(language: string, remoteVersion: number): Promise<boolean> {
    return this.#fileOf(language).isUpgrade(remoteVersion)
  }

  /** English needs no translations, so they are complete. */
  async getIsFull(language: string): Promise<boolean> {
    return language === ownLanguage || this.#fileOf(language).getIsFull()
  }

  /** Whether the learner can change to this language without a download. */
  async isExistedDbFile(language: string, { needFull = false } = {}): Promise<boolean> {
    if (needFull && !(await this.getIsFull(language))) return false
    const { fileName } = this.#fileOf(language)
    if (this.files.isInstalled(fileName)) return true
    try {
      return await this.surroundings.hasStarter(fileName)
    } catch (error) {
      logError(`isExistedDbFile err: ${error}`, { tag })
      return false
    }
  }

  /** Installs a downloaded file. When that fails, the language has the words it had before. */
  upgradeDB(language: string, version: number, sourcePath: string, isFull?: boolean): Promise<void> {
    return this.#fileOf(language).upgradeDB(version, sourcePath, isFull)
  }

  #fileOf(language: string): DictionaryFile {
    const known = this.#files.get(language)
    if (known) return known
    const file = new DictionaryFile(
      this.files,
      {
        tag,
        name: languageFile(language),
        assetVersion: language in supportedLanguages ? 0 : undefined,
        tables: [translation],
      },
      this.surroundings,
    )
    this.#files.set(language, file)
    return file
  }
}
