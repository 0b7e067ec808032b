import { useEffect, useRef } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { GlossaryTelemetry } from '#/model/books/GlossaryTelemetry'
import { WordCollections } from '#/model/books/WordCollections'
import { LearningDay } from '#/model/learning/LearningDay'
import { StudySettingsGuideService } from '#/model/settings/StudySettingsGuideService'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import { Button, Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { PinnedHeader, ScrollView, useSelection } from '#/ui/list'
import { StatusView, useHasFailed } from '#/ui/loading'
import { Navigator, useBackSteps, useIsOnTop } from '#/ui/navigator'
import { MenuPanel } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'
import { BatchOperationBar } from './BatchOperationBar'
import { GlossaryBookSelectorSheet } from './GlossaryBookSelectorSheet'
import styles from './GlossaryHomeContent.module.css'
import { GlossaryStatsCard } from './GlossaryStatsCard'
import { GlossaryWordList } from './GlossaryWordList'
import { WeeklyCheckinCard } from './WeeklyCheckinCard'

/** The learning book and the week, and below them the words of a collection, which can be moved and deleted together. */
export function GlossaryHomeContent() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const sheets = useService(Sheets)
  const glossary = useService(GlossaryProvider)
  const { status, items, bookId } = useStore(glossary, (state) => state)
  const book = useStore(useService(WordCollections), (state) => state.current)
  const hasListFailed = useHasFailed(status)
  const hasLearningFailed = useHasFailed(useStore(useService(LearningDay), (state) => state.status))
  const settings = useService(StudySettingsService)
  const groupByTime = useStore(settings, (state) => state.groupByTime)
  const selection = useSelection(items.map(({ word }) => word))
  useBackSteps(selection.isActive ? 1 : 0, selection.end)
  const refresh = useRefresh()

  const importWords = () => void navigator.navigateTo('/glossary/import-words', { arguments: book?.id })
  const showBookSelector = () =>
    void sheets.showCustomModalBottomSheet((sheet) => <GlossaryBookSelectorSheet onClose={sheet.close} />, {
      title: sprintf('Vocabulary Books'),
    })
  const actions = {
    group: () => settings.change({ groupByTime: !groupByTime }),
    import: importWords,
    batch: () => selection.begin(),
  }
  const menu = [
    groupByTime
      ? ({ key: 'group', title: sprintf('Simple List'), icon: 'groupByList' } as const)
      : ({ key: 'group', title: sprintf('Group by Time'), icon: 'groupByTime' } as const),
    { key: 'import', title: sprintf('Import Words'), icon: 'add' } as const,
    { key: 'batch', title: sprintf('Edit'), icon: 'checklist' } as const,
  ]
  return (
    <div className={styles.content}>
      <ScrollView
        onRefresh={() => {
          selection.end()
          return refresh()
        }}
      >
        {/* When nothing could be loaded, the list says so for both. */}
        {!(hasLearningFailed && hasListFailed) && <GlossaryStatsCard />}
        <WeeklyCheckinCard />
        {/* It has its place before the book is known, or else the spinner below would be pushed down. */}
        {(book || !(hasListFailed || status === 'ready')) && (
          <PinnedHeader height={45}>
            {book && (
              <button type="button" className={styles.book} onClick={showBookSelector}>
                <bdi className={`${CommonStyle.clamped} ${styles.name}`}>{getBookDisplayName(book, sprintf)}</bdi>
                <Icon name="arrow_right" size={12} className={styles.arrow} />
              </button>
            )}
            {book && !selection.isActive && <MenuPanel items={menu} onSelected={({ key }) => actions[key]()} />}
            {selection.isActive && (
              <Button variant="text" onClick={selection.end}>
                <Mark shape="check" size={18} />
                {sprintf('Done')}
              </Button>
            )}
          </PinnedHeader>
        )}
        {/* Without the box, what it says would stand in the middle of a whole screen below all this. */}
        <div>
          <StatusView
            status={status === 'ready' && bookId !== book?.id ? 'loading' : status}
            onRetry={() => void refresh()}
          >
            <GlossaryWordList
              key={`${book?.id} ${groupByTime}`}
              items={items}
              groupByTime={groupByTime}
              selection={selection}
              onImport={importWords}
            />
          </StatusView>
        </div>
        <div className={styles.end} data-selecting={selection.isActive || undefined} />
      </ScrollView>
      {selection.isActive && <BatchOperationBar selection={selection} />}
    </div>
  )
}

/** Brings books, words and progress up to date when the page opens, and whenever the learner pulls. */
function useRefresh() {
  const glossary = useService(GlossaryProvider)
  const learning = useService(LearningDay)
  const telemetry = useService(GlossaryTelemetry)
  const askForPlan = useStudySettingsGuide()

  const refresh = async () => {
    await Promise.all([glossary.refreshData({ forceRemote: true }), learning.refreshData({ forceRemote: true })])
    return glossary.state.status !== 'failed' && learning.state.status !== 'failed'
  }
  const hasOpened = useRef(false)
  useEffect(() => {
    if (hasOpened.current) return
    hasOpened.current = true
    telemetry.moduleSeen()
    void refresh().then(askForPlan)
  })
  return refresh
}

/**
 * Asks once how a book is to be learned, but not in the middle of something else. The default collection is nobody's choice:
 * it has the usual plan.
 */
function useStudySettingsGuide() {
  const guide = useService(StudySettingsGuideService)
  const learning = useService(LearningDay)
  const navigator = useService(Navigator)
  const isOnTop = useIsOnTop()
  return () => {
    const { currentGlossaryBook: book } = learning.state
    if (isOnTop() && book && !book.isDefault && guide.shouldShowGuide(book.id))
      void navigator.navigateTo('/study/settings/guide')
  }
}
