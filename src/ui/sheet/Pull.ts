/** The last movement of a finger that pulls at a sheet. */
export interface Pull {
  readonly time: number
  /** Pixels in a millisecond; below 0 it goes up. */
  readonly speed: number
}

/** A finger that lay still for longer before it was lifted flings nothing. Slow phones tell of it late. */
const restMs = 80

/** How fast the finger was when it was lifted. */
export const flingOf = (before: Pull | undefined, timeStamp: number): number =>
  before && timeStamp - before.time < restMs ? before.speed : 0
