import type { Clock } from '#/base/Clock'

/** A slow page takes its time, but its host says something long before. */
const patienceMs = 8000

/**
 * Whether anybody answers where a web page lies. A frame doesn't tell: it shows the browser's own page instead, and calls that
 * loaded. Pages of the app itself may also lie on the phone.
 */
export async function canReachPage(address: string, clock: Pick<Clock, 'after'>): Promise<boolean> {
  const limit = new AbortController()
  const stopWaiting = clock.after(patienceMs, () => limit.abort())
  const method = new URL(address).origin === location.origin ? 'GET' : 'HEAD'
  try {
    const answer = await fetch(address, { method, mode: 'no-cors', credentials: 'omit', signal: limit.signal })
    await answer.body?.cancel()
    return true
  } catch {
    return false
  } finally {
    stopWaiting()
  }
}
