import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { VoiceFiles } from './VoiceFiles'
import type { VoiceSource } from './VoiceSource'

const nameOf = ({ content, language }: VoiceSource) => `${content}&${language}`

/** Brings sounds to the phone before they are needed, so that players go on without a pause. */
export class VoicePreloader {
  static open = ({ get }: Services) => new VoicePreloader(get(VoiceFiles))

  #coming: readonly VoiceSource[] = []
  /** What couldn't be had is left to the device's own voice: nobody waits for it a second time. */
  readonly #failed = new Set<string>()

  constructor(private readonly files: Pick<VoiceFiles, 'isCached' | 'prepareAudio'>) {}

  /** Those that somebody would have to wait for. */
  async findMissing(sources: readonly VoiceSource[]): Promise<readonly VoiceSource[]> {
    const awaited = sources.filter((source) => !this.#failed.has(nameOf(source)))
    const areThere = await Promise.all(awaited.map((source) => this.files.isCached(source)))
    return awaited.filter((_, index) => !areThere[index])
  }

  /** All at once. False when none of them can be had. */
  async fetchNow(sources: readonly VoiceSource[]): Promise<boolean> {
    const areThere = await Promise.all(sources.map((source) => this.#fetch(source)))
    return areThere.includes(true)
  }

  /** One after the other, until others are asked for. */
  async preload(sources: readonly VoiceSource[]): Promise<void> {
    this.#coming = sources
    for (const source of sources) {
      if (this.#coming !== sources) return
      await this.#fetch(source)
    }
  }

  async #fetch(source: VoiceSource): Promise<boolean> {
    const isThere = await this.files.prepareAudio(source).catch((exception) => {
      logHandle(exception, 'A sound could not be fetched ahead') // the phone may be full
      return false
    })
    if (isThere) this.#failed.delete(nameOf(source))
    else this.#failed.add(nameOf(source))
    return isThere
  }
}
