import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleRecordsProvider } from '#/model/articles/ArticleRecordsProvider'
import { StudyProgressProvider } from '#/model/articles/StudyProgressProvider'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Arrow, Icon } from '#/ui/icon'
import { EmptyCard, GrowingList, PinnedHeader } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { ListItemV2 } from '#/views/articles/ListItemV2'
import { openArticle } from '#/views/articles/openArticle'
import { ArticleCategoryListItem } from './ArticleCategoryListItem'
import { ArticleCategoryRows } from './ArticleCategoryRows'
import styles from './ArticleContentView.module.css'
import { useStartLearning } from './useStartLearning'

/** All articles, the groups, and what the learner has opened last. */
export function ArticleContentView() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const total = useStore(useService(StudyProgressProvider), (state) => state.articleTotal)
  const hasCategories = useStore(useService(ArticleCategoryProvider), ({ categories }) => categories.length > 0)
  const records = useStore(useService(ArticleRecordsProvider), (state) => state.records)
  const [areGroupsOpen, setGroupsOpen] = useState(true)
  const [areRecordsOpen, setRecordsOpen] = useState(true)
  const hasRecords = records.length > 0
  return (
    <>
      <ArticleCategoryListItem
        name={sprintf('All articles')}
        articleCount={total}
        isDefault
        onTap={() => void navigator.navigateTo('/articles')}
      />
      {hasCategories && (
        <>
          <SectionHeader isOpen={areGroupsOpen} onToggle={() => setGroupsOpen(!areGroupsOpen)}>
            {sprintf('Group')}
          </SectionHeader>
          {areGroupsOpen && <ArticleCategoryRows />}
        </>
      )}
      <SectionHeader
        isOpen={areRecordsOpen}
        onToggle={() => setRecordsOpen(!areRecordsOpen || !hasRecords)}
        hasArrow={hasRecords}
      >
        {sprintf('Learning Records') + (hasRecords ? ` (${records.length})` : '')}
      </SectionHeader>
      {areRecordsOpen && <Records />}
    </>
  )
}

interface SectionHeaderProps {
  isOpen: boolean
  onToggle: () => void
  hasArrow?: boolean
  children: string
}

const SectionHeader = ({ isOpen, onToggle, hasArrow = true, children }: SectionHeaderProps) => (
  <PinnedHeader height={44}>
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.header}`}
      aria-expanded={isOpen}
      onClick={onToggle}
    >
      {hasArrow && <Arrow size={12} />}
      {children}
    </button>
  </PinnedHeader>
)

function Records() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const provider = useService(ArticleRecordsProvider)
  const records = useStore(provider, (state) => state.records)
  const startLearning = useStartLearning()
  if (records.length === 0)
    return (
      <EmptyCard
        icon={<Icon name="articleKnowledge" size={28} />}
        title={sprintf('No learning records')}
        text={sprintf('Start reading, your learning records will be displayed here')}
      >
        <Button begins onClick={() => void startLearning()}>
          {sprintf('Start Learning')}
        </Button>
      </EmptyCard>
    )
  return (
    <div className={styles.records}>
      <GrowingList items={records} keyOf={({ id }) => id}>
        {(article) => (
          <div className={styles.record}>
            <ListItemV2
              article={article}
              onOpen={() => void openArticle(navigator, article)}
              onRemove={() => provider.removeItem(article)}
            />
          </div>
        )}
      </GrowingList>
    </div>
  )
}
