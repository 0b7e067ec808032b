import { logWarning } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { measureLoudness } from './measureLoudness'

/** Something that was said into the microphone. */
export interface RecordedSound {
  /** An M4A file, where the browser records one. */
  readonly data: Blob
  /** Plays it as loud as that, so that it can be compared. Ends with it, or when it is stopped. */
  play(loudness: number | undefined): Promise<void>
  stop(): void
}

/** While the learner speaks. */
export interface Take {
  /** The loudest moment of the last 100 ms in dBFS: 0 is as loud as it gets, a quiet room is below -40. */
  level(): number
  /** The microphone is free afterwards. Also for a recording that nobody wants any more. */
  end(): Promise<RecordedSound>
}

/** The learner doesn't allow it, or there is no microphone, or none to be had. */
export type MicrophoneProblem = 'denied' | 'failed'

export interface RecordingOptions {
  /** Takes out what the app itself says meanwhile, at the price of a duller sound. */
  readonly cancelsEcho?: boolean
}

/**
 * The one way to record what a learner says. `record` asks for the permission if need be, which takes as long as the learner
 * takes: whoever no longer wants the take by then has to end it at once. To record while a button is held, use
 * `VoiceRecordingManager` (`model/recording`), which knows all of that; `FakeMicrophone` serves the tests of either.
 */
export abstract class Microphone {
  static make = (): Microphone => new BrowserMicrophone()

  /** Asks the learner if need be. False when there is none, or none to be used. */
  abstract allow(): Promise<boolean>
  abstract record(options?: RecordingOptions): Promise<Outcome<Take, MicrophoneProblem>>
}

/** AAC on phones; Linux has no encoder for it. Firefox knows neither and chooses itself. */
const types = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4;codecs=opus']
const levelWindowMs = 100
const silenceDb = -160
const largestGain = 10

export class BrowserMicrophone extends Microphone {
  async allow() {
    const stream = await open({})
    if (stream.ok) release(stream.value)
    return stream.ok
  }

  async record(options: RecordingOptions = {}) {
    const stream = await open(options)
    if (!stream.ok) return stream
    try {
      return success(await BrowserTake.start(stream.value))
    } catch (exception) {
      release(stream.value)
      return fail(exception)
    }
  }
}

async function open({ cancelsEcho = false }: RecordingOptions): Promise<Outcome<MediaStream, MicrophoneProblem>> {
  // It should sound as it was, and be as loud: who listens for a voice goes by its level.
  const audio = { channelCount: 1, echoCancellation: cancelsEcho, noiseSuppression: false, autoGainControl: false }
  try {
    return success(await navigator.mediaDevices.getUserMedia({ audio }))
  } catch (exception) {
    return fail(exception)
  }
}

function fail(exception: unknown): Outcome<never, MicrophoneProblem> {
  logWarning('The microphone can not be used', { exception })
  return refusal(exception instanceof DOMException && exception.name === 'NotAllowedError' ? 'denied' : 'failed')
}

function release(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop()
}

class BrowserTake implements Take {
  /** Resolves as soon as it records. */
  static async start(stream: MediaStream): Promise<BrowserTake> {
    const recorder = new MediaRecorder(stream, {
      mimeType: types.find((type) => MediaRecorder.isTypeSupported(type)),
      audioBitsPerSecond: 128_000,
    })
    const take = new BrowserTake(stream, recorder)
    const started = new Promise((done) => recorder.addEventListener('start', done, { once: true }))
    recorder.start()
    await started
    return take
  }

  readonly #pieces: Blob[] = []
  readonly #stopped: Promise<unknown>
  readonly #context = new AudioContext()
  readonly #analyser = new AnalyserNode(this.#context, { fftSize: 8192 })
  readonly #samples = new Float32Array(this.#analyser.fftSize)

  constructor(
    private readonly stream: MediaStream,
    private readonly recorder: MediaRecorder,
  ) {
    recorder.ondataavailable = ({ data }) => this.#pieces.push(data)
    this.#stopped = new Promise((done) => recorder.addEventListener('stop', done, { once: true }))
    this.#context.createMediaStreamSource(stream).connect(this.#analyser)
    // A phone call has the microphone: the silence meanwhile isn't kept.
    const [track] = stream.getAudioTracks()
    track?.addEventListener('mute', () => recorder.state === 'recording' && recorder.pause())
    track?.addEventListener('unmute', () => recorder.state === 'paused' && recorder.resume())
  }

  level() {
    this.#analyser.getFloatTimeDomainData(this.#samples)
    const window = Math.round((this.#context.sampleRate * levelWindowMs) / 1000)
    let peak = 0
    for (const sample of this.#samples.subarray(-window)) peak = Math.max(peak, Math.abs(sample))
    return Math.max(silenceDb, 20 * Math.log10(peak))
  }

  async end() {
    if (this.recorder.state !== 'inactive') this.recorder.stop()
    await this.#stopped
    release(this.stream)
    if (this.#context.state !== 'closed') void this.#context.close()
    return new PlayedTake(new Blob(this.#pieces, { type: this.recorder.mimeType }))
  }
}

class PlayedTake implements RecordedSound {
  #end = () => {}

  constructor(readonly data: Blob) {}

  async play(loudness: number | undefined) {
    this.stop()
    const context = new AudioContext()
    let isStopped = false
    this.#end = () => {
      isStopped = true
    }
    try {
      const sound = await context.decodeAudioData(await this.data.arrayBuffer())
      if (isStopped) return
      const own = measureLoudness(sound)
      const gain = loudness && own.loudness ? Math.min(largestGain, loudness / own.loudness, 1 / own.peak) : 1
      const source = new AudioBufferSourceNode(context, { buffer: sound })
      source.connect(new GainNode(context, { gain })).connect(context.destination)
      await new Promise<void>((done) => {
        source.onended = () => done()
        this.#end = done
        source.start()
      })
    } finally {
      void context.close()
    }
  }

  stop() {
    this.#end()
    this.#end = () => {}
  }
}

/** Hears what a test says. */
export class FakeMicrophone extends Microphone {
  /** What it hears now. */
  levelDb = silenceDb
  /** Of the takes that end from now on. */
  bytes = 20_000
  problem: MicrophoneProblem | undefined
  #asking = Promise.resolve()

  /** @param tell what happens: "records", "is released", "plays". */
  constructor(private readonly tell: (event: string) => void = () => {}) {
    super()
  }

  /** Lets the learner think about the permission until the answer is called. */
  ask(): () => void {
    let answer = () => {}
    this.#asking = new Promise((done) => {
      answer = done
    })
    return answer
  }

  async allow() {
    await this.#asking
    return this.problem === undefined
  }

  async record() {
    await this.#asking
    if (this.problem) return refusal(this.problem)
    this.tell('records')
    return success<Take>({
      level: () => this.levelDb,
      end: async () => {
        this.tell('is released')
        const data = new Blob([new Uint8Array(this.bytes)], { type: 'audio/mp4' })
        return { data, play: async () => this.tell('plays'), stop: () => {} }
      },
    })
  }
}
