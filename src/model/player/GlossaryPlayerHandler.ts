import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { type StudyActivityType, type StudyResourceType, StudySessionService } from '#/model/study/StudySessionService'
import { VoicePreloader } from '#/model/voice/VoicePreloader'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { WordRepository } from '#/model/words/WordRepository'
import { Device } from '#/platform/Device'
import type { MediaItem } from '#/platform/MediaControls'
import { waitForNetwork } from '#/platform/waitForNetwork'
import type { AudioHandler, AudioStatus } from './AudioServiceManager'
import { album, listWordSounds, type PlayedSound } from './listWordSounds'
import { PlaybackSettingsProvider } from './PlaybackSettingsProvider'
import { PlayPositions } from './PlayPositions'
import { timerCloseOptions, type WordPlayerSettings } from './WordPlayerSettings'

export interface Playlist {
  readonly words: readonly string[]
  /** Under which the word is remembered where the learner leaves it. */
  readonly key: string
  /** What the time counts for; without it, it counts for nothing. */
  readonly study?: readonly [StudyActivityType, resourceId: string, StudyResourceType]
}

interface Parts {
  readonly voice: Pick<WordVoicePlayer, 'play' | 'stop' | 'state' | 'subscribe'>
  readonly preloader: Pick<VoicePreloader, 'findMissing' | 'fetchNow' | 'preload'>
  readonly repository: Pick<WordRepository, 'getWordInfo'>
  readonly settings: { readonly state: WordPlayerSettings }
  readonly positions: Pick<PlayPositions, 'get' | 'set'>
  readonly study: Pick<StudySessionService, 'startSession' | 'endSession' | 'currentSessionId'>
  readonly clock: Pick<Clock, 'now' | 'wait' | 'after'>
  readonly device: Pick<Device, 'onNetwork'>
}

interface State {
  readonly status: AudioStatus
  /** Of the word in sight. */
  readonly index: number
  readonly item?: MediaItem
}

const preloadedWords = 3
/** Without a network and a voice of its own, a phone would run through the whole list in silence. */
const silentWordsLimit = 3

/** Reads a list of words aloud, one after the other and from the last to the first, until it is stopped. */
export class GlossaryPlayerHandler extends Store<State> implements AudioHandler {
  static open = (services: Services, playlist: Playlist) => {
    const { get } = services
    return new GlossaryPlayerHandler(playlist, {
      voice: get(WordVoicePlayer),
      preloader: VoicePreloader.open(services),
      repository: get(WordRepository),
      settings: get(PlaybackSettingsProvider),
      positions: get(PlayPositions),
      study: get(StudySessionService),
      clock: get(Clock),
      device: get(Device),
    })
  }

  readonly #entries = new Map<string, Promise<DictionaryEntry>>()
  /** Ends with whatever the learner does next; what comes later for it is dropped. */
  #turn = new AbortController()
  /** What is still to be heard of the word. */
  #queue: PlayedSound[] = []
  /** How often the word was begun. The settings may change before it is read on. */
  #passes = 0
  #sessionId: string | undefined

  constructor(
    private readonly playlist: Playlist,
    private readonly parts: Parts,
  ) {
    super({ status: 'stopped', index: parts.positions.get(playlist.key, playlist.words.length) })
  }

  /** Goes on with what is left of the word. */
  readonly play = () => {
    const { signal } = this.#silence()
    if (this.playlist.words.length === 0) return
    this.#show({ status: 'playing', item: this.state.item ?? this.#describe(this.state.index) })
    this.#run(signal).catch((exception) => {
      logHandle(exception, 'The word player has ended')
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

  /** Goes to a word, and reads it from its beginning if wanted. */
  readonly skipToIndex = (index: number, isPlay = true) => {
    this.#rewind()
    this.#goTo(index)
    if (isPlay) return this.play()
    this.#show({ status: 'stopped' })
    void this.#preload(index)
  }

  readonly skipToNext = () => this.skipToIndex(this.nextIndex)
  readonly skipToPrevious = () => this.skipToIndex(this.previousIndex)

  get nextIndex() {
    return (this.state.index + 1) % this.playlist.words.length
  }

  get previousIndex() {
    return (this.state.index || this.playlist.words.length) - 1
  }

  #silence() {
    this.#turn.abort()
    this.#turn = new AbortController()
    this.parts.voice.stop()
    return this.#turn
  }

  #rewind() {
    this.#silence()
    this.#queue = []
    this.#passes = 0
  }

  get #loopCount() {
    const count = Number(this.parts.settings.state.loopCount)
    return count < 0 ? Number.POSITIVE_INFINITY : count
  }

  #goTo(index: number) {
    this.#show({ index, item: this.state.item && this.#describe(index) })
    this.parts.positions.set(this.playlist.key, index)
  }

  async #run(signal: AbortSignal) {
    const { clock, settings } = this.parts
    const { timeClose, interval } = settings.state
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
        this.#queue = sounds
        this.#passes++
      }
      const outcome = await this.#readQueue(signal)
      if (signal.aborted) return
      if (outcome === 'interrupted') return this.#show({ status: 'stopped' })
      silentPasses = outcome === 'heard' ? 0 : silentPasses + 1
      if (silentPasses === silentWordsLimit) {
        await this.#waitForSounds(signal, deadline)
        if (signal.aborted) return
        silentPasses = 0
        this.#passes = 0
      }
      if (clock.now() >= deadline) return this.#show({ status: 'stopped' })
      await clock.wait(Number(interval) * 1000)
      if (signal.aborted) return
    }
  }

  #describe(index: number): MediaItem {
    return { title: this.playlist.words[index] ?? '', album }
  }

  /** What is to be heard of the word in sight, once the phone has it. The words after it follow meanwhile. */
  async #prepare(signal: AbortSignal): Promise<PlayedSound[]> {
    const { preloader } = this.parts
    const { index } = this.state
    const sounds = await this.#listSounds(index)
    const missing = await preloader.findMissing(sounds.map(({ source }) => source))
    if (signal.aborted) return []
    if (missing.length > 0) {
      this.#show({ status: 'loading', item: this.#describe(index) })
      await preloader.fetchNow(missing)
      if (signal.aborted) return []
    }
    void this.#preload(index + 1)
    return sounds
  }

  /** Those of the word in sight. A learner with the phone in the pocket doesn't see that the network is back. */
  async #waitForSounds(signal: AbortSignal, deadline: number) {
    const { clock, device, preloader } = this.parts
    this.#show({ status: 'waiting' })
    const sources = (await this.#listSounds(this.state.index)).map(({ source }) => source)
    do await waitForNetwork(device, clock, signal)
    while (!signal.aborted && clock.now() < deadline && !(await preloader.fetchNow(sources)))
  }

  async #readQueue(signal: AbortSignal): Promise<'heard' | 'silent' | 'interrupted'> {
    let outcome: 'heard' | 'silent' = 'silent'
    for (let sound = this.#queue.shift(); sound; sound = this.#queue.shift()) {
      this.#show({ status: 'playing', item: sound.item })
      await this.parts.voice.play(sound.source)
      await this.#untilQuiet()
      const { status, voiceSource } = this.parts.voice.state
      const isCutOff = voiceSource === sound.source && (status === 'STOPPED' || status === 'PAUSED')
      if (signal.aborted || isCutOff) return 'interrupted' // by a call, say
      if (status !== 'ERROR') outcome = 'heard'
    }
    return outcome
  }

  /** The learner may have tapped another sound meanwhile, which is heard until it ends or is stopped. */
  #untilQuiet(): Promise<void> {
    const { voice } = this.parts
    const isQuiet = () => voice.state.status !== 'BUFFERING' && voice.state.status !== 'PLAYING'
    if (isQuiet()) return Promise.resolve()
    return new Promise((resolve) => {
      const off = voice.subscribe(() => {
        if (!isQuiet()) return
        off()
        resolve()
      })
    })
  }

  async #preload(start: number) {
    const { length } = this.playlist.words
    const indexes = Array.from({ length: Math.min(preloadedWords, length) }, (_, offset) => (start + offset) % length)
    const sounds = await Promise.all(indexes.map((index) => this.#listSounds(index)))
    await this.parts.preloader.preload(sounds.flat().map(({ source }) => source))
  }

  async #listSounds(index: number): Promise<PlayedSound[]> {
    const word = this.playlist.words[index] ?? ''
    const entry = this.#entries.get(word) ?? this.#lookUp(word)
    this.#entries.set(word, entry)
    return listWordSounds(word, await entry, this.parts.settings.state)
  }

  /** A word that can't be looked up is read all the same. */
  async #lookUp(word: string): Promise<DictionaryEntry> {
    try {
      return await this.parts.repository.getWordInfo(word)
    } catch (exception) {
      logHandle(exception, `The word player can't look "${word}" up`)
      this.#entries.delete(word)
      return new DictionaryEntry(word)
    }
  }

  /** Study time goes on while a sound is loaded: on a slow network, its pieces would be too short to count. */
  #show(change: Partial<State>) {
    this.update(change)
    const { study } = this.parts
    const { status } = this.state
    if (status === 'playing' && !this.#sessionId && this.playlist.study)
      this.#sessionId = study.startSession(...this.playlist.study)
    if (status === 'playing' || status === 'loading' || !this.#sessionId) return
    if (study.currentSessionId === this.#sessionId) study.endSession()
    this.#sessionId = undefined
  }
}
