import { useState } from 'react'
import { Clock } from '#/base/Clock'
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

/** The day's result as a picture to keep or to post. */
export function TodaySharePreviewPage(figures: Omit<TodayAchievement, 'date'>) {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const [date] = useState(() => new Date(clock.now()))
  const achievement = { ...figures, date }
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
