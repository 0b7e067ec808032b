import type { Services } from '#/base/Services'
import { supportedLanguages } from '#/data/databases/dictionary/supportedLanguages'
import type { FileVersionInfo } from '#/model/config/FileVersionInfo'
import type { DictModeProfile } from './DictModeProfile'
import { ProfileSlice } from './ProfileSlice'
import { ProfileStore } from './ProfileStore'

/** The language and the voice of the dictionary, and what the server offers for them. */
export class DictMode extends ProfileSlice<DictModeProfile> {
  static make = ({ get }: Services) => new DictMode(get(ProfileStore), supportedLanguages)

  /** @param supportedLanguages the languages that the dictionary can be had in: code and own name, in their order. */
  constructor(
    profile: ProfileStore,
    private readonly supportedLanguages: Readonly<Record<string, string>>,
  ) {
    super(profile, ({ dictModeProfile }) => dictModeProfile)
  }

  get dbLanguage(): string {
    return this.state.dbLanguage
  }

  get pronunciationMode(): string {
    return this.state.pronunciationMode
  }

  /** False until the learner has chosen a language. */
  get isSupportedLanguages(): boolean {
    return Object.hasOwn(this.supportedLanguages, this.dbLanguage)
  }

  async setDbLanguage(dbLanguage: string): Promise<void> {
    if (dbLanguage !== this.dbLanguage) await this.#change({ dbLanguage })
  }

  async setPronunciationMode(pronunciationMode: string): Promise<void> {
    if (pronunciationMode !== this.pronunciationMode) await this.#change({ pronunciationMode })
  }

  /** The archive of a database: the search index, the words, or the translations into a language. */
  getDictFileVersionInfo(kind: 'search' | 'word' | 'language', language = this.dbLanguage): FileVersionInfo | null {
    const { dictSearchFile, dictWordFile, dictLanguageFile } = this.#files
    if (kind === 'search') return dictSearchFile
    if (kind === 'word') return dictWordFile
    return dictLanguageFile?.[language] ?? null
  }

  /** The languages whose translations the server has: code and own name. */
  getSupportedLanguages(): Readonly<Record<string, string>> {
    const files = this.#files.dictLanguageFile ?? {}
    return Object.fromEntries(Object.entries(this.supportedLanguages).filter(([code]) => Object.hasOwn(files, code)))
  }

  get #files() {
    return this.profile.state.appConfigInfo.fileVersionInfo
  }

  #change(change: Partial<DictModeProfile>): Promise<boolean> {
    return this.profile.change({ dictModeProfile: { ...this.state, ...change } })
  }
}
