import { useEffect, useRef } from 'react'
import { useLatest, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { DictDownloadService } from '#/model/words/DictDownloadService'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator } from '#/ui/navigator'

interface FullDictionaryOfferProps {
  onDownloaded: () => void
  /** Beside the one thing to do next. */
  isSecond?: boolean
}

/** For a word that isn't found, while the phone has only those that came with the app. */
export function FullDictionaryOffer({ onDownloaded, isSecond = false }: FullDictionaryOfferProps) {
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
      <Button variant={isSecond ? 'outlined' : 'elevated'} onClick={() => void navigator.navigateTo('/language')}>
        {sprintf('Get the full dictionary')}
      </Button>
    </>
  )
}
