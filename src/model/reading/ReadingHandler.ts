import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store, ValueStore } from '#/base/Store'
import { type AudioHandler, SoundFloor } from '#/model/sound/SoundFloor'
import { PlayerStudyTime } from '#/model/studytime/PlayerStudyTime'
import {
  type StudyActivityType,
  type StudyResourceType,
  StudySessionService,
} from '#/model/studytime/StudySessionService'
import { VoicePreloader } from '#/model/voice/VoicePreloader'
import type { VoiceSource } from '#/model/voice/VoiceSource'
import { type SmartVoicePlayerState, WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { Device } from '#/platform/Device'
import type { MediaItem } from '#/platform/MediaControls'
import { waitForNetwork } from '#/platform/waitForNetwork'
import { PlayPositions } from './PlayPositions'
import { type ReadingSettings, timerCloseOptions } from './readingSettings'

/** "waiting": nothing can be heard, as in a tunnel, and the reading goes on by itself. "failed": it has given up. */
export type ReadingStatus = 'stopped' | 'loading' | 'playing' | 'waiting' | 'failed'

/** Whether more will be heard unless somebody stops the player. */
export const isGoingOn = (status: ReadingStatus) => status !== 'stopped' && status !== 'failed'

/** Something to be heard, and what the phone shows meanwhile. */
export interface PlayedSound {
  readonly source: VoiceSource
  readonly item: MediaItem
}

/** What is read: words or sentences. */
export interface ReadingList {
  readonly count: number
  /** Under which the place is remembered where the learner leaves it. */
  readonly key: string
  /** What was cut off, by a pause, a call or a word that is explained, is begun anew. Words are too short for it. */
  readonly isHeardWhole?: boolean
  /** What the time counts for; without it, it counts for nothing. */
  readonly study?: readonly [StudyActivityType, resourceId: string, StudyResourceType]
}

export interface ReadingParts {
  readonly voice: Pick<WordVoicePlayer, 'read' | 'stop'> & {
    readonly state: { readonly status: SmartVoicePlayerState }
  }
  readonly floor: Pick<SoundFloor, 'takeAsPlayer'>
  readonly preloader: Pick<VoicePreloader, 'findMissing' | 'fetchNow' | 'preload'>
  readonly positions: Pick<PlayPositions, 'get' | 'set'>
  readonly study: Pick<StudySessionService, 'startSession' | 'endSession' | 'currentSessionId'>
  readonly clock: Pick<Clock, 'now' | 'wait' | 'after'>
  readonly device: Pick<Device, 'onNetwork'>
}

interface State {
  readonly status: ReadingStatus
  /** Of what is in sight. */
  readonly index: number
  readonly item?: MediaItem
}

const preloadedItems = 3
/** To look for files keeps a phone busy, and the sound that is wanted now comes first. */
const preloadPauseMs = 200
/** Without a network and a voice of its own, a phone would run through the whole list in silence. */
const silentPassesLimit = 3

/**
 * Reads a list aloud, one item after the other and from the last to the first, until it is stopped. Whoever extends it says
 * what is to be heard of an item.
 */
export abstract class ReadingHandler extends Store<State> implements AudioHandler {
  static getParts = (services: Services): ReadingParts => {
    const { get } = services
    return {
      voice: get(WordVoicePlayer),
      floor: get(SoundFloor),
      preloader: VoicePreloader.open(services),
      positions: get(PlayPositions),
      study: get(StudySessionService),
      clock: get(Clock),
      device: get(Device),
    }
  }

  /** Ends with whatever the learner does next; what comes later for it is dropped. */
  #turn = new AbortController()
  /** What is still to be heard of the item. */
  #queue: PlayedSound[] = []
  /** How often the item was begun. The settings may change before it is read on. */
  #passes = 0
  readonly #time: PlayerStudyTime
  #isCounted = false
  readonly #isHeld = new ValueStore(false)
  /** What the voice says for this player. */
  #heard: VoiceSource | undefined

  constructor(
    private readonly list: ReadingList,
    private readonly settings: { readonly state: ReadingSettings },
    private readonly reading: ReadingParts,
  ) {
    super({ status: 'stopped', index: reading.positions.get(list.key, list.count) })
    this.#time = new PlayerStudyTime(reading.study)
  }

  /** In their order, each time that the item is read: the settings may have changed. */
  protected abstract listSounds(index: number): Promise<readonly PlayedSound[]>
  /** What the phone shows before the first sound is there. */
  protected abstract describe(index: number): MediaItem

  /** Goes on with what is left of the item. */
  readonly play = () => {
    if (this.list.count === 0) return
    this.reading.floor.takeAsPlayer(this)
    const { signal } = this.#silence()
    this.#show({ status: 'playing', item: this.state.item ?? this.describe(this.state.index) })
    this.#run(signal).catch((exception) => {
      logHandle(exception, 'The reading has ended')
      if (!signal.aborted) this.#show({ status: 'failed' })
    })
  }

  readonly pause = () => {
    this.#silence()
    this.#show({ status: 'stopped' })
  }

  /** For good: the phone's controls go too. */
  readonly stop = () => {
    this.#rewind()
    this.#show({ status: 'stopped', item: undefined })
  }

  readonly hold = (isHeld: boolean) => {
    this.#isHeld.value = isHeld
    if (!isHeld || !this.#heard) return
    this.#heard = undefined
    this.reading.voice.stop()
  }

  /** Goes to an item, and reads it from its beginning if wanted. */
  readonly skipToIndex = (index: number, isPlay = true) => {
    this.#rewind()
    this.#goTo(index)
    if (isPlay) return this.play()
    this.#show({ status: 'stopped' })
    void this.#preload(index)
  }

  readonly skipToNext = () => this.skipToIndex(this.nextIndex)
  readonly skipToPrevious = () => this.skipToIndex(this.previousIndex)

  get isGoingOn() {
    return isGoingOn(this.state.status)
  }

  get nextIndex() {
    return (this.state.index + 1) % this.list.count
  }

  get previousIndex() {
    return (this.state.index || this.list.count) - 1
  }

  #silence() {
    this.#turn.abort()
    this.#turn = new AbortController()
    this.#heard = undefined
    this.reading.voice.stop()
    return this.#turn
  }

  #rewind() {
    this.#silence()
    this.#queue = []
    this.#passes = 0
  }

  get #loopCount() {
    const count = Number(this.settings.state.loopCount)
    return count < 0 ? Number.POSITIVE_INFINITY : count
  }

  #goTo(index: number) {
    this.#show({ index, item: this.state.item && this.describe(index) })
    this.reading.positions.set(this.list.key, index)
  }

  async #run(signal: AbortSignal) {
    const { clock } = this.reading
    const { timeClose, interval } = this.settings.state
    const deadline = clock.now() + (timerCloseOptions[timeClose] ?? Number.POSITIVE_INFINITY) * 60_000
    let silentPasses = 0
    for (;;) {
      if (this.#queue.length === 0) {
        if (this.#passes >= this.#loopCount) {
          this.#goTo(this.nextIndex)
          this.#passes = 0
        }
        const sounds = await this.#prepare(signal)
        if (signal.aborted) return
        this.#queue = [...sounds]
        this.#passes++
      }
      const outcome = await this.#readQueue(signal)
      if (signal.aborted) return
      if (this.settings.state.isSingle) this.#passes = 0 // whoever plays on hears it again
      if (outcome === 'interrupted' || this.settings.state.isSingle) return this.#show({ status: 'stopped' })
      silentPasses = outcome === 'heard' ? 0 : silentPasses + 1
      if (silentPasses === silentPassesLimit) {
        await this.#waitForSounds(signal, deadline)
        if (signal.aborted) return
        silentPasses = 0
        this.#passes = 0
      }
      if (clock.now() >= deadline) return this.#show({ status: 'stopped' })
      await clock.wait(Number(interval) * 1000)
      await this.#untilReleased(signal)
      if (signal.aborted) return
    }
  }

  /** What is to be heard of the item in sight, once the phone has it. Those after it follow meanwhile. */
  async #prepare(signal: AbortSignal): Promise<readonly PlayedSound[]> {
    const { preloader, clock } = this.reading
    const { index } = this.state
    const sounds = await this.listSounds(index)
    const missing = await preloader.findMissing(sounds.map(({ source }) => source))
    if (signal.aborted) return []
    if (missing.length > 0) {
      this.#show({ status: 'loading', item: this.describe(index) })
      await preloader.fetchNow(missing)
      await this.#untilReleased(signal)
      if (signal.aborted) return []
    }
    clock.after(preloadPauseMs, () => signal.aborted || void this.#preload(index + 1))
    return sounds
  }

  /** Those of the item in sight. A learner with the phone in the pocket doesn't see that the network is back. */
  async #waitForSounds(signal: AbortSignal, deadline: number) {
    const { clock, device, preloader } = this.reading
    this.#show({ status: 'waiting' })
    const sources = (await this.listSounds(this.state.index)).map(({ source }) => source)
    do await waitForNetwork(device, clock, signal)
    while (!signal.aborted && clock.now() < deadline && !(await preloader.fetchNow(sources)))
  }

  async #readQueue(signal: AbortSignal): Promise<'heard' | 'silent' | 'interrupted'> {
    const { voice } = this.reading
    let outcome: 'heard' | 'silent' = 'silent'
    const { isHeardWhole } = this.list
    for (let [sound] = this.#queue; sound; [sound] = this.#queue) {
      if (!isHeardWhole) this.#queue.shift()
      this.#show({ status: 'playing', item: sound.item })
      this.#heard = sound.source
      await voice.read(sound.source)
      if (signal.aborted) return 'interrupted'
      const { status } = voice.state
      if (this.#heard && (status === 'STOPPED' || status === 'PAUSED')) return 'interrupted' // by a call, say
      if (isHeardWhole && this.#heard) this.#queue.shift()
      this.#heard = undefined
      if (status !== 'ERROR') outcome = 'heard'
      await this.#untilReleased(signal)
      if (signal.aborted) return 'interrupted'
    }
    return outcome
  }

  #untilReleased(signal: AbortSignal): Promise<void> {
    if (!this.#isHeld.value) return Promise.resolve()
    return new Promise((resolve) => {
      const off = this.#isHeld.subscribe(resolve)
      signal.addEventListener('abort', () => {
        off()
        resolve()
      })
    })
  }

  async #preload(start: number) {
    const { count } = this.list
    const indexes = Array.from({ length: Math.min(preloadedItems, count) }, (_, offset) => (start + offset) % count)
    const sounds = await Promise.all(indexes.map((index) => this.listSounds(index)))
    await this.reading.preloader.preload(sounds.flat().map(({ source }) => source))
  }

  /** Study time goes on while a sound is loaded: on a slow network, its pieces would be too short to count. */
  #show(change: Partial<State>) {
    this.update(change)
    const { status } = this.state
    const isCounted = status === 'playing' || (status === 'loading' && this.#isCounted)
    if (isCounted === this.#isCounted || !this.list.study) return
    this.#isCounted = isCounted
    if (isCounted) this.#time.start(...this.list.study)
    else this.#time.end()
  }
}
