import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { TypingHistory } from '#/model/typing/TypingHistory'
import { EmptyView } from '#/ui/loading'
import cards from './TypingStatisticsPage.module.css'
import { TypingTrendChart } from './TypingTrendChart'

/** How speed and accuracy have changed. */
export function TypingStatisticsTrendsView({ history }: { history: TypingHistory }) {
  const sprintf = useSprintf()
  const latestDays = useStore(history, (state) => state.latestDays)
  const days = latestDays.filter(({ wordsPracticed }) => wordsPracticed > 0)
  if (days.length === 0)
    return <EmptyView text={sprintf('No trend data yet')} hint={sprintf('Practice more to see your progress trends')} />
  const speeds = days.map(({ practiceDate, avgWpm }) => ({ date: practiceDate, value: avgWpm ?? 0 }))
  const accuracies = days.map(({ practiceDate, avgAccuracy }) => ({ date: practiceDate, value: avgAccuracy ?? 0 }))
  const known = speeds.flatMap(({ value }) => (value > 0 ? [value] : []))
  return (
    <>
      <section className={cards.card}>
        <h2>{sprintf('WPM Trend')}</h2>
        <TypingTrendChart days={speeds} min={Math.min(...known)} max={Math.ceil(Math.max(...known) / 10) * 10} />
      </section>
      <section className={cards.card}>
        <h2>{sprintf('Accuracy Trend')}</h2>
        <TypingTrendChart days={accuracies} min={0} max={100} unit="%" />
      </section>
    </>
  )
}
