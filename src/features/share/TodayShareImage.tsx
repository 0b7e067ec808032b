import { BrandedCode } from './BrandedCode'
import { type TodayAchievement, TodayShareCard } from './TodayShareCard'
import styles from './TodayShareImage.module.css'

/** The whole picture: the card, and a code that leads to the product. */
export const TodayShareImage = ({ link, ...achievement }: TodayAchievement & { link: string }) => (
  <div className={styles.picture}>
    <TodayShareCard {...achievement} />
    <div className={styles.code}>
      <BrandedCode link={link} correction="high" />
    </div>
  </div>
)
