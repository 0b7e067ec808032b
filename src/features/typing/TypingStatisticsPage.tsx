import { useEffect, useState } from 'react'
import { useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { TypingHistory } from '#/model/typing/TypingHistory'
import CommonStyle from '#/ui/controls/common.module.css'
import { Pager, TabBar } from '#/ui/list'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { TypingStatisticsHeatmapView } from './TypingStatisticsHeatmapView'
import { TypingStatisticsMistakesView } from './TypingStatisticsMistakesView'
import styles from './TypingStatisticsPage.module.css'
import { TypingStatisticsTrendsView } from './TypingStatisticsTrendsView'

/** What the learner has typed so far: difficult words, busy days, speed and accuracy. */
export function TypingStatisticsPage() {
  const sprintf = useSprintf()
  const services = useServices()
  const [history] = useState(() => TypingHistory.open(services))
  const status = useStore(history, (state) => state.status)
  const [index, onIndexChange] = useState(0)
  useEffect(() => void history.load(), [history])

  const tabs = [sprintf('Mistakes'), sprintf('Heatmap'), sprintf('Trends')]
  const views = [TypingStatisticsMistakesView, TypingStatisticsHeatmapView, TypingStatisticsTrendsView]
  return (
    <BasePage title={sprintf('Typing Statistics')} leading={<BackIconPanel />}>
      <div className={CommonStyle.column}>
        <TabBar tabs={tabs} index={index} onIndexChange={onIndexChange} layout="start" />
        <div className={styles.views}>
          <StatusView
            status={status}
            failure={sprintf('Failed to load statistics')}
            onRetry={() => void history.load()}
          >
            <Pager tabs={tabs} count={tabs.length} index={index} onIndexChange={onIndexChange}>
              {(page) => {
                const View = views[page] ?? TypingStatisticsMistakesView
                return (
                  <div className={`${styles.view} ${CommonStyle.softEdges}`}>
                    <View history={history} />
                  </div>
                )
              }}
            </Pager>
          </StatusView>
        </div>
      </div>
    </BasePage>
  )
}
