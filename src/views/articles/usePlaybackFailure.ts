/*
 * Gives a component a function that, each time it is called, finds out anew whether the network is
 * to blame and shows the matching one of two texts as a toast.
 */
import { useService, useServices } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { isOutOfReach } from '#/model/articleplayer/isOutOfReach'
import { Toasts } from '#/ui/toast'

/** For those who play articles: tells why one can't be heard. */
export function usePlaybackFailure() {
  const sprintf = useSprintf()
  const services = useServices()
  const { showToast } = useService(Toasts)
  return async () => {
    const isOffline = await isOutOfReach(services)
    const text = isOffline
      ? 'Network is disconnected, please check your current network status'
      : 'Playback failed, tap to retry'
    showToast(sprintf(text))
  }
}
