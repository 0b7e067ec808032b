import { QrCode } from '#/ui/qrcode'
import { type TodayAchievement, TodayShareCard } from './TodayShareCard'
import styles from './TodayShareImage.module.css'

/** The whole picture: the card, and a code that leads to the product. */
export function TodayShareImage({ link, ...achievement }: TodayAchievement & { link: string }) {
  return (
    <div className={styles.picture}>
      <TodayShareCard {...achievement} />
      <div className={styles.code}>
        <QrCode text={link} label={link} correction="high" />
        <img src="/assets/images/icons/icon.png" alt="" />
      </div>
    </div>
  )
}
