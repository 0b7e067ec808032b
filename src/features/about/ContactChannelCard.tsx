import { useState } from 'react'
import { Clock } from '#/base/Clock'
import { useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Feedback } from '#/model/config/Feedback'
import { PictureSaver } from '#/model/links/PictureSaver'
import { Button } from '#/ui/controls'
import { LineIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { LinkLauncher, Toasts } from '#/ui/toast'
import { contactSigns } from '#/views/contact/contactSigns'
import styles from './ContactChannelCard.module.css'

const signs: Readonly<Record<string, string>> = {
  wechat: contactSigns.qr,
  telegram: contactSigns.send,
  x: contactSigns.at,
}

/** One way to reach the makers: a code to scan, a link, or both. */
export function ContactChannelCard({ channel }: { channel: Feedback }) {
  const sprintf = useSprintf()
  const launcher = useService(LinkLauncher)
  const qrUrl = channel.qrUrl?.trim()
  const url = channel.url.trim()
  const isLetter = url.startsWith('mailto:')
  return (
    <article className={styles.card}>
      <header className={styles.header}>
        <span className={styles.sign}>
          <LineIcon path={signs[Feedback.contactTypeOrName(channel)] ?? contactSigns.support} />
        </span>
        <div>
          <h2 className={styles.name}>{channel.name}</h2>
          {channel.description && <p className={styles.description}>{channel.description}</p>}
        </div>
      </header>
      {qrUrl && <QrPanel address={qrUrl} name={channel.name} />}
      {url && (
        <Button variant={qrUrl ? 'outlined' : undefined} onClick={() => void launcher.cLaunchUrl(url)}>
          <LineIcon path={isLetter ? contactSigns.send : contactSigns.outward} size={20} />
          {sprintf(isLetter ? 'Write an email' : 'Open Link')}
        </Button>
      )}
    </article>
  )
}

function QrPanel({ address, name }: { address: string; name: string }) {
  const sprintf = useSprintf()
  const pictures = useService(PictureSaver)
  const clock = useService(Clock)
  const { showToast } = useService(Toasts)
  const isOpen = useIsMounted()
  const [status, setStatus] = useState<'loading' | 'shown' | 'failed'>('loading')

  const save = async () => {
    const picture = await pictures.load(address)
    const isSaved = picture !== undefined && pictures.save(picture, `contact_qr_${clock.now()}`)
    if (!isOpen.current) return
    const saved = sprintf('Picture has been successfully saved to the album.')
    showToast(isSaved ? saved : sprintf('Save failed, please try again.'))
  }
  return (
    <>
      <div className={styles.panel} data-status={status}>
        {status === 'loading' && <Spinner size={28} />}
        {status === 'failed' ? (
          <LineIcon path={contactSigns.qr} size={120} strokeWidth={1} />
        ) : (
          <img
            src={address}
            alt={sprintf('QR code of %s', name)}
            onLoad={() => setStatus('shown')}
            onError={() => setStatus('failed')}
          />
        )}
      </div>
      <Button onClick={() => void save()}>
        <LineIcon path={contactSigns.download} size={20} />
        {sprintf('Save')}
      </Button>
    </>
  )
}
