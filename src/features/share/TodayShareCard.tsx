import { useSprintf } from '#/i18n/react'
import styles from './TodayShareCard.module.css'

export interface TodayAchievement {
  readonly studyMinutes: number
  readonly checkinDays: number
  readonly date: Date
}

/** What the learner reached today, as a card to post. All of it grows with its width. */
export function TodayShareCard({ studyMinutes, checkinDays, date }: TodayAchievement) {
  const sprintf = useSprintf()
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  return (
    <div className={styles.card}>
      <svg className={styles.arcs} viewBox="0 0 100 106" aria-hidden="true">
        {Array.from({ length: 12 }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change
          <circle key={index} cx="-55" cy="53" r={45 + 6 * index} />
        ))}
      </svg>
      <div className={styles.content}>
        <div>
          <p className={styles.label}>
            <span className={styles.dot} />
            {sprintf("Today's Study (min)")}
          </p>
          <p className={styles.figure}>{studyMinutes}</p>
        </div>
        <p className={styles.date}>
          <span>{date.getFullYear()}</span>
          <b>{`${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`}</b>
        </p>
        <div className={styles.checkins}>
          <p className={styles.label}>{sprintf('Cumulative Check-ins (days)')}</p>
          <p className={styles.figure}>{twoDigits(checkinDays)}</p>
        </div>
        <p className={styles.brand} lang="en">
          <img src="/assets/images/img_logo.webp" alt="" />
          {'Tavrino Pro'}
        </p>
        <span className={styles.ring} />
      </div>
    </div>
  )
}
