import { useState } from 'react'
import { dayOf, getCalendarWeek, weekdays } from '#/base/dates/calendar'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { SessionResult } from '#/model/learning/describeSession'
import { LearningDay } from '#/model/learning/LearningDay'
import { accountSettings, StudySettingsService } from '#/model/settings/StudySettingsService'
import { Button, Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Arrow } from '#/ui/icon'
import { Pager, TabBar } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { Figures } from '#/ui/panel'
import { SessionAssessmentRow } from '#/views/assessment/SessionAssessmentRow'
import { useLearnMore } from '#/views/learning/useLearnMore'
import { Amount } from '#/views/studytime/Amount'
import { FavoriteWordButton } from '#/views/words/FavoriteWordButton'
import styles from './WordLearningCompletionPage.module.css'

/** What a finished session has come to, and the way to more words. */
export function WordLearningCompletionPage({ result }: { result: SessionResult }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const learning = useService(LearningDay)
  const dueCount = useStore(learning, (state) => state.bookLearningStats.dueReviewCount)
  const reviewsADay = useStore(useService(StudySettingsService), (state) => state.reviewWordsPerGroup)
  const openMore = useLearnMore()
  const { day: dayOfSession, words, minutes, checkedDays } = result
  const [index, onIndexChange] = useState(0)
  const tabs = [sprintf('tab.Words'), sprintf('Stats')]

  const takeABreak = () => {
    void learning.refreshData()
    navigator.pop()
  }
  const learnMore = async () => {
    if (!(await openMore({ replace: true }))) navigator.pop()
  }

  const drawWords = () => (
    <ul className={`${styles.words} ${CommonStyle.softEdges}`}>
      <SessionAssessmentRow place={result.place} />
      {words.map(({ word, type, errors }) => (
        <li key={`${type} ${word}`} className={styles.word}>
          <bdi lang="en">{word}</bdi>
          {errors > 0 && <span className={styles.errors}>{sprintf('Error %s times', errors)}</span>}
          <FavoriteWordButton word={word} />
        </li>
      ))}
    </ul>
  )
  const count = (type: string) => words.filter((word) => word.type === type).length
  const drawStats = () => (
    <Figures
      figures={{
        [sprintf('Study Duration')]: <Amount value={minutes} unit={sprintf('minutes', minutes)} />,
        [sprintf('New Words Today')]: <Amount value={count('learn')} unit={sprintf('unit.words', count('learn'))} />,
        [sprintf('Review Today')]: <Amount value={count('review')} unit={sprintf('unit.words', count('review'))} />,
      }}
      className={`${styles.stats} ${CommonStyle.softEdges}`}
    />
  )
  return (
    <BasePage leading={<CloseIconPanel size={32} />}>
      <div className={styles.page}>
        <header className={styles.header}>
          <h1>{sprintf("Today's learning completed")}</h1>
        </header>
        <ol className={styles.week}>
          {getCalendarWeek(dayOfSession).map((day, weekday) => {
            const date = new Date(day).getDate()
            const isChecked = checkedDays.has(weekday)
            const label = isChecked ? `${date}, ${sprintf('Words finished')}` : String(date)
            return (
              <li key={day} data-checked={isChecked || undefined}>
                {sprintf(weekdays[weekday] ?? 'Sun')}
                <span role="img" aria-label={label} className={styles.day}>
                  <span>{isChecked ? <Mark shape="check" size={18} /> : date}</span>
                </span>
              </li>
            )
          })}
        </ol>
        <section className={styles.panel}>
          <div className={styles.bar}>
            <time className={styles.date}>{dayOf(dayOfSession)}</time>
            <TabBar
              tabs={tabs}
              index={index}
              onIndexChange={onIndexChange}
              className={styles.tabs}
              indicator={<div className={styles.pill} />}
            />
          </div>
          <div className={styles.pages}>
            <Pager tabs={tabs} count={tabs.length} index={index} onIndexChange={onIndexChange}>
              {(page) => (page === 0 ? drawWords() : drawStats())}
            </Pager>
          </div>
          {dueCount > 0 && <p className={styles.due}>{sprintf('%s words are still waiting for review', dueCount)}</p>}
          {dueCount > 0 && reviewsADay < accountSettings.reviewWordsPerGroup.usual && (
            <Button variant="text" onClick={() => void navigator.navigateTo('/study/settings')}>
              {`${sprintf('Words per review session')}: ${reviewsADay}`}
              <Arrow size={10} />
            </Button>
          )}
          <div className={styles.buttons}>
            <Button begins onClick={() => void learnMore()}>
              {sprintf('Learn More')}
            </Button>
            <Button begins variant="outlined" onClick={takeABreak}>
              {sprintf('Take a Break')}
            </Button>
          </div>
        </section>
      </div>
    </BasePage>
  )
}
