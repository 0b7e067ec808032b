import type { Off } from '#/base/Store'

/**
 * Tells when the learner leaves the page and the browser keeps it for the way back. Whoever has files open lets go of them
 * then: Safari keeps the page's workers, too, and no other page could open what they have open, though it forgets the page's
 * locks.
 */
export function onPutAside(letGo: () => void): Off {
  const hide = ({ persisted }: PageTransitionEvent) => persisted && letGo()
  window.addEventListener('pagehide', hide)
  return () => window.removeEventListener('pagehide', hide)
}

/** @param reason is what the calls that still wait for the worker fail with. */
export function endWorker(worker: Worker, reason: string) {
  worker.dispatchEvent(new ErrorEvent('error', { message: reason }))
  worker.terminate()
}
