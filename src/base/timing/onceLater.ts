import type { Clock } from '#/base/Clock'

/** Does something after a pause: once, however often it is asked for meanwhile. */
export function onceLater(clock: Pick<Clock, 'after'>, pauseMs: number, work: () => void): () => void {
  let isWaiting = false
  return () => {
    if (isWaiting) return
    isWaiting = true
    clock.after(pauseMs, () => {
      isWaiting = false
      work()
    })
  }
}
