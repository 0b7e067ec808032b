/*
 * Shows a line of text when the player has failed and the network is the cause. A failure starts
 * one question about reach and a subscription to network changes; the end of the failure stops
 * both and takes the hint away.
 */
import { useEffect, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { isOutOfReach } from '#/model/articleplayer/isOutOfReach'
import { Device } from '#/platform/Device'
import styles from './SilenceHint.module.css'

/** Tells why an article can't be heard for want of a network, until there is another one. */
export function SilenceHint() {
  const sprintf = useSprintf()
  const services = useServices()
  const hasFailed = useStore(useService(ArticlePlayer), ({ status }) => status === 'failed')
  const [isOffline, setOffline] = useState(false)
  useEffect(() => {
    if (!hasFailed) return
    // The answer may come after the cleanup. Without this flag, a late one could show the hint
    // again although the failure is over.
    let isAsked = true
    void isOutOfReach(services).then((answer) => isAsked && setOffline(answer))
    // Keeps the hint in step with the network after the first answer: it goes as soon as a network
    // other than 'none' is reported.
    const unfollow = services.get(Device).onNetwork((network) => setOffline(network === 'none'))
    return () => {
      isAsked = false
      unfollow()
      setOffline(false)
    }
  }, [hasFailed, services])
  if (!isOffline) return null
  return (
    <p role="status" className={styles.hint}>
      {sprintf('No connection. For now you can only read. What you have heard once also plays offline.')}
    </p>
  )
}
