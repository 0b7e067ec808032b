/** The app's own short sounds, without a delay and as many at once as are asked for: clicks of keys, chimes. */
export abstract class ShortSounds {
  static make = (): ShortSounds => new BrowserShortSounds()

  /** Called ahead, so that the first sound is as quick as the next. */
  abstract load(address: string): Promise<void>
  /** Ends with the sound; at once before the first tap, until which browsers are silent. Fails without such a sound. */
  abstract play(address: string): Promise<void>
}

export class BrowserShortSounds extends ShortSounds {
  #context: AudioContext | undefined
  readonly #sounds = new Map<string, Promise<AudioBuffer>>()

  async load(address: string) {
    await this.#read(address)
  }

  async play(address: string) {
    const buffer = await this.#read(address)
    if (!navigator.userActivation.hasBeenActive) return
    const context = this.#output
    if (context.state !== 'running') await context.resume()
    const source = new AudioBufferSourceNode(context, { buffer })
    source.connect(context.destination)
    source.start()
    await new Promise((resolve) => source.addEventListener('ended', resolve))
  }

  get #output() {
    this.#context ??= new AudioContext({ latencyHint: 'interactive' })
    return this.#context
  }

  #read(address: string): Promise<AudioBuffer> {
    const sound = this.#sounds.get(address) ?? this.#fetch(address)
    this.#sounds.set(address, sound)
    return sound
  }

  async #fetch(address: string): Promise<AudioBuffer> {
    try {
      const answer = await fetch(address)
      return await this.#output.decodeAudioData(await answer.arrayBuffer())
    } catch (error) {
      this.#sounds.delete(address) // the next one tries again
      throw error
    }
  }
}

/** Tells what would have been heard. */
export class FakeShortSounds extends ShortSounds {
  readonly played: string[] = []

  async load() {}

  async play(address: string) {
    this.played.push(address)
  }
}
