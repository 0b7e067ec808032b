import { useState } from 'react'
import { useService } from '#/base/react'
import { settings } from '#/base/settings'
import { useSprintf } from '#/i18n/react'
import { Device } from '#/platform/Device'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { ViewPicture } from '#/ui/picture'
import { SaveAction, ShareAction } from './PictureAction'
import { type TodayAchievement, TodayShareCard } from './TodayShareCard'
import { TodayShareImage } from './TodayShareImage'
import styles from './TodaySharePreviewPage.module.css'
import { useSharing } from './useSharing'

interface TodaySharePreviewPageProps extends Omit<TodayAchievement, 'date'> {
  /** When the figures were right: the page may come back with the next start of the app, days later. */
  time: number
}

/** The day's result as a picture to keep or to post. */
export function TodaySharePreviewPage({ time, ...figures }: TodaySharePreviewPageProps) {
  const sprintf = useSprintf()
  const achievement = { ...figures, date: new Date(time) }
  const [picture] = useState(() => new ViewPicture())
  const { savePicture, sharePicture } = useSharing()
  const { origin } = useService(Device).address
  const link = settings.TAVRINO_WEBSITE || origin
  const name = 'today_share'
  return (
    <BasePage
      backgroundColor="var(--achievement-background)"
      actions={<CloseIconPanel color="var(--achievement-foreground)" />}
    >
      <div className={styles.page}>
        <TodayShareCard {...achievement} />
        <div className={styles.actions}>
          <SaveAction onClick={() => void savePicture({ picture, name })} />
          <ShareAction
            onClick={() => void sharePicture({ picture, name, link, title: sprintf('Share Achievement') })}
          />
        </div>
      </div>
      <div className={styles.offScreen} inert>
        <div ref={picture.follow}>
          <TodayShareImage {...achievement} link={link} />
        </div>
      </div>
    </BasePage>
  )
}
