import { logHandle, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { DictMode } from '#/model/profile/DictMode'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { DeviceSpeech } from '#/platform/DeviceSpeech'
import { BrowserSoundPlayer, SoundError, type SoundPlayer, type SoundProblem } from '#/platform/SoundPlayer'
import { VoiceFiles } from './VoiceFiles'
import type { VoiceSource } from './VoiceSource'

/** BUFFERING until it can be heard; the last four are silent. */
export type SmartVoicePlayerState = 'BUFFERING' | 'PLAYING' | 'PAUSED' | 'STOPPED' | 'COMPLETED' | 'ERROR'

interface State {
  readonly status: SmartVoicePlayerState
  /** What plays, or played last. */
  readonly voiceSource?: VoiceSource
  /** Why it is an ERROR, if that is known. */
  readonly problem?: SoundProblem
}

interface PlayOptions {
  /** False leaves the device's own voice out, unless the learner has chosen it: another one would be worse than silence. */
  readonly enableTTSFallback?: boolean
}

/**
 * The app's voice, through which nearly every word and sentence is heard. One sound at a time: a new one ends the one
 * before. What neither the phone nor the server has, the device's own voice says.
 */
export class WordVoicePlayer extends Store<State> {
  static make = ({ get }: Services) =>
    new WordVoicePlayer(new BrowserSoundPlayer(), get(DeviceSpeech), get(VoiceFiles), get(DictMode), get(SoundFloor))

  /** Ends with whatever is asked next; what comes later for it is dropped. */
  #turn = new AbortController()
  #moment: AbortSignal | undefined

  constructor(
    private readonly player: SoundPlayer,
    private readonly speech: DeviceSpeech,
    private readonly files: Pick<VoiceFiles, 'open' | 'drop'>,
    private readonly dictionary: { readonly pronunciationMode: string },
    private readonly floor: Pick<SoundFloor, 'takeForMoment'>,
  ) {
    super({ status: 'STOPPED' })
  }

  /** Stands for what was asked for last, so that a page can end what came after it. */
  get moment(): object | undefined {
    return this.#moment
  }

  /** Ends what was begun after that moment. A player that is heard goes on. */
  stopSince(moment: object | undefined) {
    if (this.#moment && this.#moment !== moment) this.stop()
  }

  /**
   * Ends with the sound, or as soon as something else is asked for. A player that is heard waits for it. Failures show in
   * the state alone.
   */
  async play(voiceSource: VoiceSource, options?: PlayOptions): Promise<void> {
    const giveBack = this.floor.takeForMoment(this)
    const isOver = this.read(voiceSource, options)
    this.#moment = this.#turn.signal
    await isOver
    giveBack()
  }

  /** For players that have the floor already: it plays as part of them. */
  async read(voiceSource: VoiceSource, { enableTTSFallback = true }: PlayOptions = {}): Promise<void> {
    this.#silence()
    this.#moment = undefined
    const { signal } = this.#turn
    const report = (status: SmartVoicePlayerState, problem?: SoundProblem) => {
      if (!signal.aborted) this.update({ status, voiceSource, problem })
    }
    report('BUFFERING')
    try {
      const isWhole = await this.#sound(voiceSource, signal, enableTTSFallback, () => report('PLAYING'))
      report(isWhole ? 'COMPLETED' : 'STOPPED')
    } catch (exception) {
      logHandle(exception, 'Error playing voice')
      report('ERROR', exception instanceof SoundError ? exception.code : undefined)
    }
  }

  /** For samples, which a second tap ends. */
  async toggle(voiceSource: VoiceSource): Promise<void> {
    const { status, voiceSource: current } = this.state
    const isHeard = status === 'BUFFERING' || status === 'PLAYING'
    if (isHeard && current?.key === voiceSource.key) this.stop()
    else await this.play(voiceSource)
  }

  stop() {
    this.#end('STOPPED')
  }

  /** Nothing goes on from here: to play again is to begin anew. */
  pause() {
    this.#end('PAUSED')
  }

  #end(status: SmartVoicePlayerState) {
    const isActive = ['BUFFERING', 'PLAYING', 'PAUSED'].includes(this.state.status)
    this.#silence()
    if (isActive) this.update({ status })
  }

  #silence() {
    this.#turn.abort()
    this.#turn = new AbortController()
    this.player.stop()
    this.speech.stop()
  }

  async #sound(source: VoiceSource, signal: AbortSignal, hasDevice: boolean, onStart: () => void): Promise<boolean> {
    const { content, rawContent, routePolicy, language = 'en-US', rateMultiplier: speed } = source
    const isSpoken = routePolicy !== 'direct'
    const wantsDevice = isSpoken && this.dictionary.pronunciationMode === 'LocalPronunciationMode'
    for (let attempt = 1; attempt <= 2 && !wantsDevice; attempt++) {
      const sound = await this.files.open(source).catch((exception) => {
        logHandle(exception, 'Error downloading audio') // a full phone can still speak
        return undefined
      })
      if (signal.aborted) return false
      if (!sound) break
      try {
        return await this.player.play(sound.data, { speed, onStart })
      } catch (exception) {
        if (!(exception instanceof SoundError) || exception.code !== 'unreadable') throw exception
        logWarning(`Sound that can't be played: ${sound.path}`, { exception })
        if (sound.path) await this.files.drop(sound.path)
      }
    }
    if (signal.aborted) return false
    const text = rawContent ?? (isSpoken ? content : undefined)
    if (text === undefined || !(hasDevice || wantsDevice)) throw new SoundError('unreadable', `No sound for ${content}`)
    return this.speech.speak(text, { language, speed, onStart })
  }
}
