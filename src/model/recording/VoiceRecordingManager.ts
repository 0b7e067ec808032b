import { Clock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { log, logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { Device } from '#/platform/Device'
import { Microphone, type MicrophoneProblem, type Take } from '#/platform/Microphone'

/** What was said, as a file named after its start, and how many whole seconds it took. */
export interface VoiceRecording {
  readonly file: File
  readonly seconds: number
}

/** Why there is no recording. */
export type RecordingProblem = MicrophoneProblem | 'lost' | 'too-short' | 'cancelled'

interface State {
  /** "canceling" while the finger is so far up that nothing would be kept. */
  readonly status: 'idle' | 'recording' | 'canceling'
  /** How loud the learner speaks, from 0 to 1. */
  readonly level: number
}

interface Press {
  readonly startY: number
  /** Before the microphone was ready. */
  isOver?: boolean
}

const levelMs = 100
const quietestDb = -40
const longestMs = 30_000
const cancelDistance = 50
/** A file of so many bytes holds nothing that could be heard. */
export const emptyBytes = 1024

/**
 * Records while the learner holds a button: `startRecording`, `handlePanUpdate` for each move, `stopRecording`. Views have
 * it by `useVoiceRecording`. Nobody is recorded unasked: who leaves the app or the page meanwhile leaves no recording, also
 * while the permission is being asked.
 */
export class VoiceRecordingManager extends Store<State> {
  static open = ({ get }: Services) =>
    new VoiceRecordingManager(get(Microphone), get(SoundFloor), get(Device), get(Clock))

  readonly #recordings = new Events<VoiceRecording>()
  readonly #problems = new Events<RecordingProblem>()
  readonly onRecorded = this.#recordings.subscribe
  readonly onProblem = this.#problems.subscribe
  #press: Press | undefined
  #take: { readonly sound: Take; readonly startedAt: number; readonly startTicks: number } | undefined
  /** What the press has begun and its end has to undo. */
  #offs: readonly Off[] = []

  constructor(
    private readonly microphone: Pick<Microphone, 'record'>,
    private readonly floor: Pick<SoundFloor, 'listen'>,
    private readonly device: Pick<Device, 'onState'>,
    private readonly clock: Pick<Clock, 'now' | 'ticks' | 'after' | 'every'>,
  ) {
    super({ status: 'idle', level: 0 })
  }

  /** @param startY where the finger is, from the top. */
  async startRecording(startY: number): Promise<void> {
    if (this.#press) this.cancelRecording()
    const press: Press = { startY }
    this.#press = press
    this.#offs = [this.floor.listen(), this.device.onState((state) => state !== 'resumed' && this.cancelRecording())]
    const answer = await this.microphone.record()
    if (press !== this.#press) return void (answer.ok && answer.value.end())
    if (!answer.ok || press.isOver) {
      this.cancelRecording()
      if (answer.ok) void answer.value.end()
      return this.#problems.tell(answer.ok ? 'too-short' : answer.error)
    }
    this.#take = { sound: answer.value, startedAt: this.clock.now(), startTicks: this.clock.ticks() }
    this.#offs = [
      ...this.#offs,
      this.clock.every(levelMs, () => this.#measure(answer.value)),
      this.clock.after(longestMs, () => void this.stopRecording()),
    ]
    this.update({ status: 'recording' })
  }

  handlePanUpdate(y: number): void {
    if (!this.#press || !this.#take) return
    this.update({ status: this.#press.startY - y > cancelDistance ? 'canceling' : 'recording' })
  }

  /** For a finger that leaves the button. */
  async stopRecording(): Promise<void> {
    const take = this.#take
    if (!take) {
      if (this.#press) this.#press.isOver = true
      return this.#undo() // a question for the permission may stay open for long
    }
    if (this.state.status === 'canceling') {
      this.cancelRecording()
      return this.#problems.tell('cancelled')
    }
    const seconds = Math.floor((this.clock.ticks() - take.startTicks) / 1000)
    this.#leave()
    try {
      const { data } = await take.sound.end()
      if (data.size <= emptyBytes) return this.#problems.tell('too-short')
      this.#recordings.tell({ file: toVoiceFile('voice', take.startedAt, data), seconds })
    } catch (exception) {
      logHandle(exception, 'Failed to stop recording')
      this.#problems.tell('lost')
    }
  }

  /** Throws away what was said, and tells nobody. */
  cancelRecording(): void {
    const take = this.#take
    this.#leave()
    if (take) void take.sound.end().then(() => log('Recording cancelled'))
  }

  #undo() {
    for (const off of this.#offs) off()
    this.#offs = []
  }

  #leave() {
    this.#undo()
    this.#press = undefined
    this.#take = undefined
    this.update({ status: 'idle', level: 0 })
  }

  #measure(sound: Take) {
    this.update({ level: toShare(sound.level(), quietestDb) })
  }
}

/** A level in dBFS as a share of what lies between the quietest one that counts and full scale. */
export const toShare = (levelDb: number, quietestDb: number): number =>
  Math.min(1, Math.max(0, 1 - levelDb / quietestDb))

/** Its ending tells the format: Firefox records no M4A. */
export const toVoiceFile = (name: string, startedAt: number, data: Blob): File =>
  new File([data], `${name}_${startedAt}.${/ogg|webm/.exec(data.type)?.[0] ?? 'm4a'}`, { type: data.type })
