import { useEffect, useRef } from 'react'
import { useLatest, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { DictDownloadService } from '#/model/words/DictDownloadService'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator } from '#/ui/navigator'

/** For a search without a result, while the phone has only the words that came with the app. */
export function FullDictionaryOffer({ onDownloaded }: { onDownloaded: () => void }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const status = useStore(useService(DictDownloadService), (state) => state.status)
  const wasOffered = useRef(false)
  const latest = useLatest({ onDownloaded })

  useEffect(() => {
    if (status === 'downloaded' && wasOffered.current) latest.current.onDownloaded()
    wasOffered.current = status !== 'downloaded' && status !== 'checking'
  }, [status, latest])

  if (status === 'checking' || status === 'downloaded') return null
  return (
    <>
      <p className={CommonStyle.messageTextStyle}>{sprintf('Tens of thousands more words, even offline')}</p>
      <Button onClick={() => void navigator.navigateTo('/language')}>{sprintf('Get the full dictionary')}</Button>
    </>
  )
}
