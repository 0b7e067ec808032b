interface Point {
  readonly x: number
  readonly y: number
}

/** How far a finger has come on its way round a centre. */
export class Turning {
  #angle: number | undefined
  #turned = 0

  /** @param deadZonePx is so near to the centre that a circle has no direction. */
  constructor(
    private readonly centre: Point,
    private readonly deadZonePx: number,
  ) {}

  /** In turns; clockwise counts up. */
  get turns(): number {
    return this.#turned / (2 * Math.PI)
  }

  /** False where it has no meaning. */
  follow({ x, y }: Point): boolean {
    const [fromLeft, fromTop] = [x - this.centre.x, y - this.centre.y]
    if (Math.hypot(fromLeft, fromTop) < this.deadZonePx) return false
    const angle = Math.atan2(fromTop, fromLeft)
    const step = angle - (this.#angle ?? angle)
    this.#turned += step - 2 * Math.PI * Math.round(step / (2 * Math.PI)) // the shorter way round
    this.#angle = angle
    return true
  }
}
