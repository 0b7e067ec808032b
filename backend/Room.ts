import { statfsSync } from 'node:fs'
import { type Asker, whoAsks } from './asking'
import { DailyAmounts } from './DailyAmounts'

const megabyte = 1e6
const gigabyte = 1000 * megabyte

/** When only so much is left on the disk, it is kept for what learners learn: it mustn't get lost, and needs little. */
const leastFree = gigabyte
const smallBytes = 0.1 * megabyte
/** Of each letter that is spoken. */
const soundBytes = 400
const most = { account: 10 * gigabyte, network: 50 * gigabyte }

/** Keeps the disk from getting full, by what everybody may send in a day: a hundred films, say. */
export class Room {
  /** Apart, so that nobody's films keep a whole school from learning. */
  readonly #amounts = { small: new DailyAmounts(most), large: new DailyAmounts(most) }

  constructor(
    folders: readonly string[],
    /** How many bytes the fullest of their disks still takes. */
    private readonly getFree = () =>
      Math.min(
        ...folders.map((folder) => {
          const { bavail, bsize } = statfsSync(folder)
          return bavail * bsize
        }),
      ),
  ) {}

  /** Whether the disk is nearly full. */
  get isTight(): boolean {
    return this.getFree() < leastFree
  }

  /** Whether somebody may send so much now. */
  isFor(asker: Asker, bytes: number): boolean {
    if (this.#amountsFor(bytes).isLeft(asker) && !(bytes > smallBytes && this.isTight)) return true
    console.warn(`No room for ${bytes} bytes of ${asker.account || asker.network}; the disk takes ${this.getFree()}`)
    return false
  }

  /** Counts what has come. */
  use(asker: Asker, bytes: number) {
    this.#amountsFor(bytes).use(asker, bytes)
  }

  /** Counts what is about to be written. False when there is no room for it. */
  take(asker: Asker, bytes: number): boolean {
    const isFree = this.isFor(asker, bytes)
    if (isFree) this.use(asker, bytes)
    return isFree
  }

  /** The same for the sound of a text. */
  takeSpeech(text: string): boolean {
    return this.take(whoAsks(), text.length * soundBytes)
  }

  #amountsFor(bytes: number): DailyAmounts {
    return this.#amounts[bytes > smallBytes ? 'large' : 'small']
  }
}
