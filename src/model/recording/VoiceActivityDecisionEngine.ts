/** Tuned with the microphone's level: its loudest moment of the last 100 ms in dBFS. */
export const voiceActivity = {
  amplitudeMs: 100,
  minimumSpeechStartThresholdDb: -32,
  silenceThresholdDb: -38,
  noiseFloorSampleCount: 10,
  noiseFloorMarginDb: 12,
  /** What the phone itself says comes back through the air, in spite of all that takes it out: then speak up. */
  soundingMarginDb: 10,
  speechStartSampleCount: 3,
  minimumSpeechMs: 700,
  silenceFinalizeMs: 900,
  maxSpeechMs: 30_000,
  maxListeningSilenceMs: 30_000,
  restartMs: 400,
} as const

export interface VoiceActivitySample {
  readonly amplitudeDb: number
  /** Since the microphone listens. */
  readonly elapsedMs: number
  /** Whether the phone itself can be heard. */
  readonly isSounding?: boolean
}

/** "settlingSilence" while it isn't clear whether the learner has only paused. */
export type VoiceActivityPhase = 'listening' | 'speechActive' | 'settlingSilence' | 'finalizing'

export type VoiceActivityEvent = 'speechStarted' | 'speechEnded' | 'silenceFinalize' | 'maxDuration'

/** Decides from levels when somebody begins to speak, and when that one has said it all. */
export class VoiceActivityDecisionEngine {
  #phase: VoiceActivityPhase = 'listening'
  #loudSamples = 0
  #quietSamples = 0
  #noiseFloorDb: number | undefined
  #speechStartedMs = 0
  #silenceStartedMs = 0

  get phase(): VoiceActivityPhase {
    return this.#phase
  }

  /** The mean of the first quiet moments. */
  get noiseFloorDb(): number | undefined {
    return this.#noiseFloorDb
  }

  /** So loud is somebody who begins to speak: louder than the room. */
  get currentSpeechStartThresholdDb(): number {
    const { minimumSpeechStartThresholdDb, noiseFloorMarginDb } = voiceActivity
    return Math.max(minimumSpeechStartThresholdDb, (this.#noiseFloorDb ?? -Infinity) + noiseFloorMarginDb)
  }

  /** Tells what has just happened, if anything. */
  process(sample: VoiceActivitySample): VoiceActivityEvent | undefined {
    const { amplitudeDb, elapsedMs } = sample
    const isQuiet = amplitudeDb <= voiceActivity.silenceThresholdDb
    if (isQuiet) this.#calibrate(amplitudeDb)
    if (this.#phase === 'finalizing') return undefined
    if (this.#phase === 'listening') return this.#listen(sample)

    if (elapsedMs - this.#speechStartedMs >= voiceActivity.maxSpeechMs) return this.#enter('finalizing', 'maxDuration')
    if (!isQuiet) return this.#enter('speechActive')
    if (this.#phase === 'speechActive') {
      this.#silenceStartedMs = elapsedMs
      return this.#enter('settlingSilence', 'speechEnded')
    }
    const hasSaidIt =
      elapsedMs - this.#silenceStartedMs >= voiceActivity.silenceFinalizeMs &&
      elapsedMs - this.#speechStartedMs >= voiceActivity.minimumSpeechMs
    return hasSaidIt ? this.#enter('finalizing', 'silenceFinalize') : undefined
  }

  #listen({ amplitudeDb, elapsedMs, isSounding }: VoiceActivitySample) {
    const threshold = this.currentSpeechStartThresholdDb + (isSounding ? voiceActivity.soundingMarginDb : 0)
    this.#loudSamples = amplitudeDb >= threshold ? this.#loudSamples + 1 : 0
    if (this.#loudSamples < voiceActivity.speechStartSampleCount) return undefined
    this.#speechStartedMs = elapsedMs
    return this.#enter('speechActive', 'speechStarted')
  }

  #enter(phase: VoiceActivityPhase, event?: VoiceActivityEvent) {
    this.#phase = phase
    return event
  }

  #calibrate(amplitudeDb: number) {
    if (this.#quietSamples === voiceActivity.noiseFloorSampleCount) return
    const sum = (this.#noiseFloorDb ?? 0) * this.#quietSamples + amplitudeDb
    this.#quietSamples++
    this.#noiseFloorDb = sum / this.#quietSamples
  }
}
