import { utf8Encode } from '#/base/encoding'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { feedbackRows } from '#/model/config/contactChannels'
import type { Feedback } from '#/model/config/Feedback'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'
import { LinkLauncher } from '#/ui/toast'
import { contactSigns } from '#/views/contact/contactSigns'
import styles from './HomeMinePage.module.css'

/** The ways to the makers of the app that the configuration names. */
export function FeedbackSection() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const links = useService(DeepLinkService)
  const launcher = useService(LinkLauncher)
  const feedback = useStore(useService(ProfileStore), ({ appConfigInfo }) => appConfigInfo.feedBack)

  const open = ({ name, url, method }: Feedback) => {
    const address = url.trim()
    if (address === '') return
    if (links.isAppLink(address)) links.handleDeepLink(address)
    else if (method?.toLowerCase() === 'webview')
      void navigator.navigateTo(`/web?title=${utf8Encode(name)}&url=${utf8Encode(address)}`)
    else launcher.cLaunchUrl(address)
  }
  return (
    <GroupView title={sprintf('Feedback')}>
      <GroupPanel padding={0}>
        {feedbackRows(feedback).map((row) => {
          const isLink = row.kind === 'link'
          const icon = <LineIcon path={isLink ? contactSigns.link : contactSigns.support} size={20} />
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
              onTap={() => {
                if (isLink) open(row.entry)
                else void navigator.navigateTo('/contact-us', { arguments: row.channels })
              }}
            />
          )
        })}
      </GroupPanel>
    </GroupView>
  )
}
