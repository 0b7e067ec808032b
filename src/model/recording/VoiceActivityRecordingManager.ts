import { Clock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { log, logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { SensorsAnalyticsService } from '#/model/telemetry/SensorsAnalyticsService'
import { Device } from '#/platform/Device'
import { Microphone, type MicrophoneProblem, type Take } from '#/platform/Microphone'
import { VoiceActivityDecisionEngine, type VoiceActivityPhase, voiceActivity } from './VoiceActivityDecisionEngine'
import { emptyBytes, toShare, toVoiceFile, type VoiceRecording } from './VoiceRecordingManager'

interface State {
  /** "disabled" after the microphone failed, "idle" while nobody listens. */
  readonly status: 'disabled' | 'idle' | VoiceActivityPhase
  /** How loud it is, from 0 to 1. */
  readonly level: number
}

/** From the moment in which the microphone listens. */
interface Segment {
  readonly take: Take
  readonly engine: VoiceActivityDecisionEngine
  /** By the calendar, for the file's name. */
  readonly startedAt: number
  readonly startTicks: number
  speechStartTicks?: number
}

const quietestDb = -60

/**
 * Listens until it is told to stop, and makes a recording of each thing that the learner says. Who leaves the app isn't heard,
 * and is heard again on coming back.
 */
export class VoiceActivityRecordingManager extends Store<State> {
  static open = ({ get }: Services) =>
    new VoiceActivityRecordingManager(
      get(Microphone),
      get(SoundFloor),
      get(Device),
      get(SensorsAnalyticsService),
      get(Clock),
    )

  readonly #recordings = new Events<VoiceRecording>()
  readonly #problems = new Events<MicrophoneProblem>()
  readonly onRecorded = this.#recordings.subscribe
  /** It can't listen, and has given up. */
  readonly onProblem = this.#problems.subscribe
  #segment: Segment | undefined
  /** Each start and each end begins another one: a microphone that is ready too late is let go. */
  #turn = 0
  /** What ends with the segment, or with the pause before the next one. */
  #offs: readonly Off[] = []
  #unfollow: Off | undefined

  constructor(
    private readonly microphone: Pick<Microphone, 'record'>,
    private readonly floor: Pick<SoundFloor, 'isSounding' | 'listen'>,
    private readonly device: Pick<Device, 'state' | 'onState'>,
    private readonly analytics: Pick<SensorsAnalyticsService, 'track'>,
    private readonly clock: Pick<Clock, 'now' | 'ticks' | 'after' | 'every'>,
  ) {
    super({ status: 'idle', level: 0 })
  }

  /** Also for a learner who is away: it begins when that one is back. */
  startListening(): void {
    if (this.#unfollow) return
    this.#unfollow = this.device.onState((state) => {
      if (state === 'resumed') void this.#listen()
      else this.#leave(`app_lifecycle_${state}`)
    })
    if (this.device.state === 'resumed') void this.#listen()
  }

  /** Throws away what is being said. */
  stopListening(reason: string): void {
    this.#unfollow?.()
    this.#unfollow = undefined
    this.#leave(reason)
  }

  async #listen() {
    const turn = this.#begin()
    const answer = await this.microphone.record({ cancelsEcho: true })
    if (turn !== this.#turn) return void (answer.ok && answer.value.end())
    if (!answer.ok) return this.#giveUp(answer.error)
    this.#segment = {
      take: answer.value,
      engine: new VoiceActivityDecisionEngine(),
      startedAt: this.clock.now(),
      startTicks: this.clock.ticks(),
    }
    this.#offs = [
      this.clock.every(voiceActivity.amplitudeMs, this.#measure),
      this.clock.after(voiceActivity.maxListeningSilenceMs, () => void this.#rotateSilentSegment()),
    ]
    this.update({ status: 'listening', level: 0 })
    this.#track('listening_started')
  }

  #begin(): number {
    for (const off of this.#offs) off()
    this.#offs = []
    return ++this.#turn
  }

  #giveUp(problem: MicrophoneProblem) {
    this.#unfollow?.()
    this.#unfollow = undefined
    this.update({ status: 'disabled' })
    this.#track(problem === 'denied' ? 'permission_failed' : 'failure', { reason: problem })
    this.#problems.tell(problem)
  }

  #leave(reason: string) {
    this.#begin()
    const segment = this.#segment
    this.#segment = undefined
    if (this.state.status !== 'disabled') this.update({ status: 'idle', level: 0 })
    if (!segment) return
    void segment.take.end()
    this.#track('listening_stopped', { reason })
  }

  readonly #measure = () => {
    const segment = this.#segment
    if (!segment) return
    const amplitudeDb = segment.take.level()
    const { engine } = segment
    const elapsedMs = this.clock.ticks() - segment.startTicks
    const event = engine.process({ amplitudeDb, elapsedMs, isSounding: this.floor.isSounding })
    this.update({ status: engine.phase, level: toShare(amplitudeDb, quietestDb) })
    if (event === 'speechStarted') {
      segment.speechStartTicks = this.clock.ticks()
      const { currentSpeechStartThresholdDb: threshold_db, noiseFloorDb: noise_floor_db = null } = engine
      this.#track('speech_started', { amplitude_db: amplitudeDb, threshold_db, noise_floor_db })
      this.#offs = [...this.#offs, this.floor.listen({ endsPlayer: true })]
    } else if (event === 'speechEnded') this.#track('speech_ended', { amplitude_db: amplitudeDb })
    else if (event === 'silenceFinalize') void this.#finalize(segment, 'silence_finalize')
    else if (event === 'maxDuration') void this.#finalize(segment, 'max_duration')
  }

  async #finalize(segment: Segment, reason: 'silence_finalize' | 'max_duration') {
    this.#track(reason === 'max_duration' ? 'max_duration_finalize' : reason)
    const turn = this.#begin()
    const facts = this.#describe(segment, reason)
    const file = await this.#end(segment)
    // Who has left the app or the page meanwhile had said it all: it counts.
    if (turn === this.#turn) this.#pause()
    if (!file) return
    const properties = { ...facts, file_size: file.size }
    if (file.size <= emptyBytes || facts.speech_ms < voiceActivity.minimumSpeechMs) {
      const why = 'too_short_or_empty'
      this.#track('segment_discarded', { ...properties, discard_reason: why })
      this.#track('fallback_manual', { reason: why, file_size: file.size, speech_ms: facts.speech_ms })
      return
    }
    this.#track('segment_completed', properties)
    this.#recordings.tell({ file, seconds: Math.max(1, Math.floor(facts.duration_ms / 1000)) })
  }

  /** Nobody has spoken for long: only the next words are worth keeping. */
  async #rotateSilentSegment() {
    const segment = this.#segment
    if (segment?.engine.phase !== 'listening') return
    const turn = this.#begin()
    const facts = this.#describe(segment, 'max_listening_silence')
    const file = await this.#end(segment)
    this.#track('silent_segment_rotated', { ...facts, file_size: file?.size ?? 0 })
    if (turn === this.#turn) this.#pause()
  }

  async #end({ take, startedAt }: Segment): Promise<File | undefined> {
    this.#segment = undefined
    try {
      return toVoiceFile('vad_voice', startedAt, (await take.end()).data)
    } catch (exception) {
      logHandle(exception, 'Failed to stop VAD recorder')
      this.#track('failure', { reason: 'stop_failed' })
      return undefined
    }
  }

  /** Before it listens again. */
  #pause() {
    this.update({ status: 'idle', level: 0 })
    this.#offs = [this.clock.after(voiceActivity.restartMs, () => void this.#listen())]
  }

  #describe({ engine, startTicks, speechStartTicks }: Segment, reason: string) {
    const now = this.clock.ticks()
    return {
      reason,
      duration_ms: now - startTicks,
      speech_ms: speechStartTicks === undefined ? 0 : now - speechStartTicks,
      threshold_db: engine.currentSpeechStartThresholdDb,
      noise_floor_db: engine.noiseFloorDb ?? null,
      minimum_speech_ms: voiceActivity.minimumSpeechMs,
    }
  }

  #track(action: string, properties: Readonly<Record<string, unknown>> = {}) {
    log(`VAD phone mode ${action}`)
    this.analytics.track('coach_vad_phone_mode', { action, ...properties })
  }
}
