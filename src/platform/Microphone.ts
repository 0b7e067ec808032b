import { logWarning } from '#/base/log'
import { measureLoudness } from './measureLoudness'

/** Something that was said into the microphone. */
export interface RecordedSound {
  /** Plays it as loud as that, so that it can be compared. Ends with it, or when it is stopped. */
  play(loudness: number | undefined): Promise<void>
  stop(): void
}

/** While the learner speaks. */
export interface Take {
  /** The microphone is free afterwards. */
  end(): Promise<RecordedSound>
}

/** AAC on phones; Linux has no encoder for it. */
const types = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4;codecs=opus']
/** It should sound as it was. */
const channel = { channelCount: 1, echoCancellation: false, noiseSuppression: false, autoGainControl: false }
const largestGain = 10

export class Microphone {
  static make = () => new Microphone()

  /** Asks the learner if need be. False when there is none, or none to be used. */
  async allow(): Promise<boolean> {
    const stream = await this.#open()
    release(stream)
    return stream !== undefined
  }

  /** Nothing when the learner doesn't allow it. */
  async record(): Promise<Take | undefined> {
    const stream = await this.#open()
    if (!stream) return undefined
    const recorder = new MediaRecorder(stream, {
      mimeType: types.find((type) => MediaRecorder.isTypeSupported(type)),
      audioBitsPerSecond: 128_000,
    })
    const pieces: Blob[] = []
    recorder.ondataavailable = ({ data }) => pieces.push(data)
    const stopped = new Promise((done) => recorder.addEventListener('stop', done, { once: true }))
    const started = new Promise((done) => recorder.addEventListener('start', done, { once: true }))
    recorder.start()
    await started
    return {
      async end() {
        if (recorder.state !== 'inactive') recorder.stop()
        await stopped
        release(stream)
        return new PlayedTake(new Blob(pieces, { type: recorder.mimeType }))
      },
    }
  }

  async #open(): Promise<MediaStream | undefined> {
    try {
      return await navigator.mediaDevices.getUserMedia({ audio: channel })
    } catch (exception) {
      logWarning('The microphone can not be used', { exception })
      return undefined
    }
  }
}

function release(stream: MediaStream | undefined) {
  for (const track of stream?.getTracks() ?? []) track.stop()
}

class PlayedTake implements RecordedSound {
  #end = () => {}

  constructor(private readonly data: Blob) {}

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
