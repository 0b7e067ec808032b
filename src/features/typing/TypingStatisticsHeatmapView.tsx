import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { TypingHistory } from '#/model/typing/TypingHistory'
import { ActivityHeatMap } from '#/ui/chart'
import { EmptyView } from '#/ui/loading'
import { Figures } from '#/ui/panel'
import styles from './TypingStatisticsHeatmapView.module.css'
import cards from './TypingStatisticsPage.module.css'

/** On which days the learner has typed how much, and what it all comes to. */
export function TypingStatisticsHeatmapView({ history }: { history: TypingHistory }) {
  const sprintf = useSprintf()
  const days = useStore(history, (state) => state.days)
  const overall = useStore(history, (state) => state.overall)
  if (days.length === 0 || !overall)
    return (
      <EmptyView
        text={sprintf('No practice data yet')}
        hint={sprintf('Start practicing to see your activity heatmap')}
      />
    )
  const figures = {
    [sprintf('Total Words')]: overall.totalWords,
    [sprintf('Avg WPM')]: overall.avgWpm.toFixed(1),
    [sprintf('Avg Accuracy')]: `${overall.avgAccuracy.toFixed(1)}%`,
    [sprintf('Days Practiced')]: overall.daysPracticed,
  }
  const words = Object.fromEntries(days.map(({ practiceDate, wordsPracticed }) => [practiceDate, wordsPracticed]))
  return (
    <>
      <section className={cards.card}>
        <h2>{sprintf('Overall Statistics')}</h2>
        <Figures figures={figures} className={styles.figures} />
      </section>
      <section className={cards.card}>
        <h2>{sprintf('Practice Activity')}</h2>
        <ActivityHeatMap
          values={words}
          describe={(date, count) => `${date}: ${count} ${sprintf('unit.words', count)}`}
        />
      </section>
    </>
  )
}
