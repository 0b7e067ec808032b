import type { Off } from '#/base/Store'

/** Runs as soon as the page has a moment between two frames, and after `mostMs` even if it has none. */
export function whenIdle(run: () => void, mostMs?: number): Off {
  // Safari doesn't know when it is.
  if (!globalThis.requestIdleCallback) {
    const timer = setTimeout(run)
    return () => clearTimeout(timer)
  }
  const turn = requestIdleCallback(run, { timeout: mostMs })
  return () => cancelIdleCallback(turn)
}

/** A pause in work that the learner doesn't wait for: what moves on the screen is drawn first. */
export const quietMoment = (mostMs: number): Promise<void> => new Promise((done) => void whenIdle(done, mostMs))
