import type { Locator, Page } from '@playwright/test'

interface Point {
  readonly x: number
  readonly y: number
}

/** A real finger on the screen: the browser decides itself whether it scrolls. */
export class Finger {
  static async on(page: Page) {
    return new Finger(page, await page.context().newCDPSession(page))
  }

  private constructor(
    private readonly page: Page,
    private readonly phone: Awaited<ReturnType<ReturnType<Page['context']>['newCDPSession']>>,
  ) {}

  down = (at: Point) => this.#send('touchStart', [at])
  move = (at: Point) => this.#send('touchMove', [at])
  up = () => this.#send('touchEnd', [])

  async tap(target: Locator) {
    await this.down(await middleOf(target))
    await this.up()
  }

  /** Sent together: on a busy machine, answers would take longer than two taps may be apart. */
  async tapTwice(target: Locator) {
    const at = await middleOf(target)
    await Promise.all([this.down(at), this.up(), this.down(at), this.up()])
  }

  /** Goes through the points, and stays at the last one. */
  async draw(points: readonly Point[]) {
    const [first, second, ...others] = points
    if (!first) return
    // Sent together: on a busy machine, a finger that waits for an answer would rest long enough for a long press.
    await Promise.all([this.down(first), second && this.move(second)])
    for (const point of others) {
      await this.move(point)
      await this.page.evaluate(() => new Promise(requestAnimationFrame)) // as fast as a screen feels it
    }
  }

  async drag(from: Point, to: Point, steps = 10) {
    const at = (step: number) => ({
      x: from.x + ((to.x - from.x) * step) / steps,
      y: from.y + ((to.y - from.y) * step) / steps,
    })
    await this.draw(Array.from({ length: steps + 1 }, (_, step) => at(step)))
  }

  #send(type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[]) {
    return this.phone.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
}

export async function middleOf(target: Locator): Promise<Point> {
  await target.hover({ trial: true }) // once it stands still in sight, and nothing lies over it
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {}
  return { x: x + width / 2, y: y + height / 2 }
}
