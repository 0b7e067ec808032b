import type { Off } from '#/base/Store'

/** Runs as soon as the page has a moment between two frames, and after `mostMs` even if it has none. */
export function whenIdle(run: () => void, mostMs?: number): Off {
  // Safari doesn't know when it is.
  if (!window.requestIdleCallback) {
    const timer = setTimeout(run)
    return () => clearTimeout(timer)
  }
  const turn = requestIdleCallback(run, { timeout: mostMs })
  return () => cancelIdleCallback(turn)
}
