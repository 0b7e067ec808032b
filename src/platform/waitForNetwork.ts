import type { Clock } from '#/base/Clock'
import type { Device } from './Device'

/** A phone in a tunnel doesn't always know that nothing gets through, nor when it does again. */
const retryMs = 30_000

/** Ends when what the network has failed to bring is worth another try, or when the signal says to stop. */
export function waitForNetwork(
  device: Pick<Device, 'onNetwork'>,
  clock: Pick<Clock, 'after'>,
  signal: AbortSignal,
): Promise<void> {
  return new Promise((resolve) => {
    if (signal.aborted) return resolve()
    const end = () => {
      for (const off of offs) off()
      signal.removeEventListener('abort', end)
      resolve()
    }
    const offs = [device.onNetwork((network) => network !== 'none' && end()), clock.after(retryMs, end)]
    signal.addEventListener('abort', end)
  })
}
