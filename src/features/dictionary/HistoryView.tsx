import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { WordHistoryProvider } from '#/model/words/WordHistoryProvider'
import { Button } from '#/ui/controls'
import { useDeletionQuestion } from '#/ui/dialog'
import { ScrollView, VirtualList } from '#/ui/list'
import { EmptyView, StatusView } from '#/ui/loading'
import { FirstWordsView, useAreFirstWordsComing } from '#/views/databases/FirstWordsView'
import { HistoryItem } from '#/views/words/ListItem'
import { SectionHeading } from './SectionHeading'
import styles from './WordLists.module.css'

interface HistoryViewProps {
  /** Opens the page of a word. */
  onOpen: (name: string) => void
  /** When there are none, in the place of the heading and "No Record". */
  emptyText?: string
  /** Otherwise "Clear" asks first. */
  isClearedAtOnce?: boolean
}

/** The words that the learner has looked up, the latest first. */
export function HistoryView({ onOpen, emptyText, isClearedAtOnce = false }: HistoryViewProps) {
  const sprintf = useSprintf()
  const confirmDeletion = useDeletionQuestion()
  const history = useService(WordHistoryProvider)
  const { status, items } = useStore(history, (state) => state)
  const areFirstWordsComing = useAreFirstWordsComing()

  const clear = async () => {
    const isConfirmed =
      isClearedAtOnce ||
      (await confirmDeletion(sprintf('Are you sure you want to clear all records?'), sprintf('CLEAR')))
    if (isConfirmed) await history.clear()
  }
  if (status === 'loading' && areFirstWordsComing) return <FirstWordsView />
  return (
    <ScrollView>
      <StatusView status={status} onRetry={() => void history.load()}>
        {items.length === 0 ? (
          <div className={styles.empty}>
            {!emptyText && <SectionHeading title={sprintf('History')} />}
            <EmptyView text={emptyText} />
          </div>
        ) : (
          <div className={styles.words}>
            <SectionHeading title={sprintf('History')}>
              <Button variant="text" onClick={clear}>
                {sprintf('Clear')}
              </Button>
            </SectionHeading>
            <VirtualList items={items} keyOf={({ name }) => name}>
              {(word) => <HistoryItem word={word} onTap={({ name }) => onOpen(name)} />}
            </VirtualList>
          </div>
        )}
      </StatusView>
    </ScrollView>
  )
}
