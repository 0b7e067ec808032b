import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { ReadingHandler, type ReadingList, type ReadingParts } from '#/model/reading/ReadingHandler'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { WordRepository } from '#/model/words/WordRepository'
import { album, listWordSounds } from './listWordSounds'
import { PlaybackSettingsProvider } from './PlaybackSettingsProvider'
import type { WordPlayerSettings } from './WordPlayerSettings'

export interface Playlist extends Pick<ReadingList, 'key' | 'study'> {
  readonly words: readonly string[]
}

/** Reads a list of words aloud: each with its letters, its meaning and an example. */
export class GlossaryPlayerHandler extends ReadingHandler {
  static open = (services: Services, playlist: Playlist) =>
    new GlossaryPlayerHandler(
      playlist,
      services.get(WordRepository),
      services.get(PlaybackSettingsProvider),
      ReadingHandler.getParts(services),
    )

  readonly #entries = new Map<string, Promise<DictionaryEntry>>()

  constructor(
    private readonly playlist: Playlist,
    private readonly repository: Pick<WordRepository, 'getWordInfo'>,
    private readonly wordSettings: { readonly state: WordPlayerSettings },
    parts: ReadingParts,
  ) {
    super({ ...playlist, count: playlist.words.length }, wordSettings, parts)
  }

  protected override async listSounds(index: number) {
    const word = this.playlist.words[index] ?? ''
    const entry = this.#entries.get(word) ?? this.#lookUp(word)
    this.#entries.set(word, entry)
    return listWordSounds(word, await entry, this.wordSettings.state)
  }

  protected override describe(index: number) {
    return { title: this.playlist.words[index] ?? '', album }
  }

  /** A word that can't be looked up is read all the same. */
  async #lookUp(word: string): Promise<DictionaryEntry> {
    try {
      return await this.repository.getWordInfo(word)
    } catch (exception) {
      logHandle(exception, `The word player can't look "${word}" up`)
      this.#entries.delete(word)
      return new DictionaryEntry(word)
    }
  }
}
