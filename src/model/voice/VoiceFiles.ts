import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { AppConfig } from '#/model/config/AppConfig'
import { DictMode } from '#/model/profile/DictMode'
import { type ByteStream, Files } from '#/platform/Files'
import { isValidFile } from '#/platform/isValidFile'
import { type Arrival, TtsClient } from './TtsClient'
import { type Voice, voiceCacheFilePath } from './Voice'
import type { VoiceSource } from './VoiceSource'
import { type CachedFile, WordVoiceCacheCoordinator } from './WordVoiceCacheCoordinator'

/** A sound to be played. */
export interface VoiceSound {
  readonly data: Blob | ByteStream
  /** The file it comes from, if it does. */
  readonly path?: string
}

/** So many are kept at hand: players fetch a few ahead, each perhaps with its translation. */
const atHandLimit = 12

/** The sounds that the app's voice needs: the phone keeps each that it once had. */
export class VoiceFiles {
  static make = ({ get }: Services) => new VoiceFiles(get(Files), get(TtsClient), get(AppConfig), get(DictMode))

  readonly #created: WordVoiceCacheCoordinator
  /** What is being fetched, by its path. */
  readonly #fetching = new Map<string, Promise<boolean>>()
  /** Those that were prepared last. To look for a file takes longer than a learner who turns a card would wait. */
  readonly #atHand = new Map<string, VoiceSound>()

  constructor(
    private readonly files: Pick<Files, 'info' | 'read' | 'write' | 'remove'>,
    private readonly tts: Pick<TtsClient, 'createAudio' | 'download' | 'stream'>,
    private readonly config: { readonly serverConfig: { readonly ttsVersion: string } },
    private readonly dictionary: { readonly pronunciationMode: string },
  ) {
    this.#created = new WordVoiceCacheCoordinator(files, (voice, path) => tts.createAudio(voice, path))
  }

  /** The sound, at once when the phone has it. Nothing when it can't be had. */
  async open(source: VoiceSource): Promise<VoiceSound | undefined> {
    const voice = this.#settle(source)
    const ready = this.#atHand.get(voiceCacheFilePath(voice))
    if (ready) return ready
    const known = await this.#find(voice)
    if (known?.isStale)
      this.prepareAudio(source).catch((exception) => logHandle(exception, "The new revision can't be kept"))
    if (known) return this.#read(known.path)
    const { data, isKept } = await this.#fetch(voice)
    if (data) return { data }
    return (await isKept) ? this.#read(voiceCacheFilePath(voice)) : undefined
  }

  /** Whether the sound will play without a network. */
  async isCached(source: VoiceSource): Promise<boolean> {
    const voice = this.#settle(source)
    return this.#atHand.has(voiceCacheFilePath(voice)) || (await this.#find(voice)) !== undefined
  }

  /** Brings the sound to the phone, for later; false when it can't be had. */
  async prepareAudio(source: VoiceSource): Promise<boolean> {
    const voice = this.#settle(source)
    const path = voiceCacheFilePath(voice)
    const known = await this.#find(voice)
    if (!known || known.isStale) {
      const { data, isKept } = await this.#fetch(voice)
      await data?.cancel()
      if (!(await isKept)) return false
    }
    const sound = await this.#read(path)
    this.#atHand.delete(path) // else it keeps its old place
    this.#atHand.set(path, sound)
    for (const oldest of this.#atHand.keys()) if (this.#atHand.size > atHandLimit) this.#atHand.delete(oldest)
    return true
  }

  /** For a sound that begins on this phone. */
  keep(source: VoiceSource, data: Blob): Promise<void> {
    return this.files.write(voiceCacheFilePath(this.#settle(source)), data)
  }

  forget(source: VoiceSource): Promise<void> {
    return this.drop(voiceCacheFilePath(this.#settle(source)))
  }

  /** For a file that turned out to be damaged: the next time it is fetched anew. */
  drop(path: string): Promise<void> {
    this.#atHand.delete(path)
    return this.files.remove(path)
  }

  async #find(voice: Voice): Promise<CachedFile | undefined> {
    if (voice.routePolicy === 'create') return this.#created.resolve(voice)
    const path = voiceCacheFilePath(voice)
    return (await isValidFile(this.files, path)) ? { path, isStale: false } : undefined
  }

  async #fetch(voice: Voice): Promise<Arrival> {
    const path = voiceCacheFilePath(voice)
    if (voice.routePolicy === 'stream') return this.tts.stream(voice, path)
    const isKept = this.#fetching.get(path) ?? this.#bring(voice, path)
    this.#fetching.set(path, isKept)
    return { isKept }
  }

  async #bring(voice: Voice, path: string): Promise<boolean> {
    try {
      return await (voice.routePolicy === 'direct'
        ? this.tts.download(voice.content, path)
        : this.#created.revalidate(voice))
    } finally {
      this.#fetching.delete(path)
    }
  }

  async #read(path: string): Promise<VoiceSound> {
    return { data: await this.files.read(path), path }
  }

  #settle(source: VoiceSource): Voice {
    const { pronunciationMode } = this.dictionary
    return {
      ...source,
      language: source.language ?? 'en-US',
      gender: source.gender ?? (pronunciationMode === 'male' ? 'male' : 'female'),
      rateMultiplier: source.rateMultiplier ?? 1,
      ttsVersion: this.config.serverConfig.ttsVersion,
    }
  }
}
