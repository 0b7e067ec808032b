import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import { Figures } from '#/ui/panel'
import styles from './TypingStatisticsPanel.module.css'

/** What the run has come to, while it goes on. */
export function TypingStatisticsPanel({ run }: { run: WordTypingController }) {
  const statistics = useStore(run, (state) => state.statistics)
  const sprintf = useSprintf()
  const figures = {
    [sprintf('Time')]: statistics.formattedPracticeTime,
    [sprintf('WPM')]: Math.round(statistics.wpm),
    [sprintf('Key Presses')]: statistics.totalKeyPresses,
    [sprintf('Accuracy')]: `${Math.round(statistics.accuracy)}%`,
  }
  return <Figures figures={figures} className={styles.panel} />
}
