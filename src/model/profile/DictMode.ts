import type { FileVersionInfo } from '#/model/config/FileVersionInfo'
import type { DictModeProfile } from './DictModeProfile'
import type { ProfileStore } from './ProfileStore'

/** The language and the voice of the dictionary, and what the server offers for them. */
export class DictMode {
  /** @param supportedLanguages the languages that the dictionary can be had in: code and own name, in their order. */
  constructor(
    private readonly profileStore: ProfileStore,
    private readonly supportedLanguages: Readonly<Record<string, string>>,
  ) {}

  get profile(): DictModeProfile {
    return this.profileStore.state.dictModeProfile
  }

  get dbLanguage(): string {
    return this.profile.dbLanguage
  }

  get pronunciationMode(): string {
    return this.profile.pronunciationMode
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
    return this.profileStore.state.appConfigInfo.fileVersionInfo
  }

  #change(change: Partial<DictModeProfile>): Promise<boolean> {
    return this.profileStore.change({ dictModeProfile: { ...this.profile, ...change } })
  }
}
