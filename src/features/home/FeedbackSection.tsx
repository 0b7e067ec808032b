import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { feedbackRows } from '#/model/config/contactChannels'
import { Feedback } from '#/model/config/Feedback'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'
import { contactSigns } from '#/views/contact/contactSigns'
import { useOpenChannel } from '#/views/contact/useOpenChannel'
import styles from './HomeMinePage.module.css'

/** The ways to the makers of the app that the configuration names. */
export function FeedbackSection() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const openChannel = useOpenChannel()
  const feedback = useStore(useService(ProfileStore), ({ appConfigInfo }) => appConfigInfo.feedBack)

  return (
    <GroupView title={sprintf('Feedback')}>
      <GroupPanel padding={0}>
        {feedbackRows(feedback).map((row) => {
          const isLink = row.kind === 'link'
          const icon = <LineIcon path={isLink ? contactSigns.link : contactSigns.support} size={20} />
          const open = isLink
            ? () => openChannel(row.entry)
            : () => void navigator.navigateTo('/contact-us', { arguments: row.channels })
          return (
            <ItemTile
              key={`${row.entry?.name} ${row.entry?.url}`}
              title={row.entry?.name.trim() || sprintf('Contact Us')}
              subtitle={
                row.entry
                  ? row.entry.description || undefined
                  : sprintf('View available community and support channels')
              }
              leading={<span className={styles.icon}>{icon}</span>}
              onTap={isLink && !Feedback.isReachable(row.entry) ? undefined : open}
            />
          )
        })}
      </GroupPanel>
    </GroupView>
  )
}
