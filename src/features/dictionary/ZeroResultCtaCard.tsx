/*
 * Offers two ways on when a search found nothing: tell the makers about the missing word, or try
 * another spelling. Each button reports its kind through `onTap` before it acts, so the tap is
 * counted whatever comes of it.
 */
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { listChannels } from '#/model/config/contactChannels'
import { Feedback } from '#/model/config/Feedback'
import { ProfileStore } from '#/model/profile/ProfileStore'
import type { ZeroResultCtaType } from '#/model/telemetry/SearchTelemetrySession'
import { Button } from '#/ui/controls'
import { Toasts } from '#/ui/toast'
import { useOpenChannel } from '#/views/contact/useOpenChannel'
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
  const openChannel = useOpenChannel()
  const profile = useService(ProfileStore)
  const { showToast } = useService(Toasts)

  const openFeedbackEntry = () => {
    onTap('feedback_word')
    // Read at the time of the tap, so that the configuration of that moment counts. The first
    // reachable channel in the list wins; if there is none, a toast says so and no channel is
    // opened.
    const channel = listChannels(profile.state.appConfigInfo.feedBack).find(Feedback.isReachable)
    if (channel) openChannel(channel)
    else showToast(sprintf('Feedback entry is not configured yet.'))
  }
  return (
    <section className={styles.card}>
      <h2 className={styles.title}>{sprintf('No exact match yet')}</h2>
      <p className={styles.text}>{sprintf('Try the base form or tell us what word you expected.')}</p>
      <Button onClick={openFeedbackEntry}>{sprintf('Tell us this word is missing')}</Button>
      <Button
        variant="text"
        onClick={() => {
          // Reported first, as with the other button, and only then is the field given back to the
          // learner.
          onTap('switch_source')
          onSwitchSource()
        }}
      >
        {sprintf('Try another spelling')}
      </Button>
    </section>
  )
}
