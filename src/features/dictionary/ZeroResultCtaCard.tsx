import { utf8Encode } from '#/base/encoding'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ProfileStore } from '#/model/profile/ProfileStore'
import type { ZeroResultCtaType } from '#/model/reports/SearchTelemetrySession'
import { Navigator } from '#/ui/navigator'
import { Button } from '#/ui/style'
import { LinkLauncher, Toasts } from '#/ui/toast'
import styles from './ZeroResultCtaCard.module.css'

interface ZeroResultCtaCardProps {
  /** Before anything else happens. */
  onTap: (type: ZeroResultCtaType) => void
  /** Lets the learner type the word anew. */
  onSwitchSource: () => void
}

/** What to do about a word that wasn't found. */
export function ZeroResultCtaCard({ onTap, onSwitchSource }: ZeroResultCtaCardProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const launcher = useService(LinkLauncher)
  const profile = useService(ProfileStore)
  const { showToast } = useService(Toasts)

  const openFeedbackEntry = () => {
    onTap('feedback_word')
    const [channel] = profile.state.appConfigInfo.feedBack ?? []
    if (!channel) return showToast(sprintf('Feedback entry is not configured yet.'))
    const { name, url, method } = channel
    if (method?.toLowerCase() === 'webview')
      void navigator.navigateTo(`/web?title=${utf8Encode(name)}&url=${utf8Encode(url)}`)
    else launcher.cLaunchUrl(url)
  }
  return (
    <section className={styles.card}>
      <h2 className={styles.title}>{sprintf('No exact match yet')}</h2>
      <p className={styles.text}>{sprintf('Try the base form or tell us what word you expected.')}</p>
      <Button onClick={openFeedbackEntry}>{sprintf('Tell us this word is missing')}</Button>
      <Button
        variant="text"
        onClick={() => {
          onTap('switch_source')
          onSwitchSource()
        }}
      >
        {sprintf('Try another spelling')}
      </Button>
    </section>
  )
}
