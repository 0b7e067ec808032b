import { useDeferredValue, useLayoutEffect, useRef } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordGroup, WordsByStatus } from '#/model/learning/WordsByStatus'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { ScrollView, VirtualList, type VirtualListHandle } from '#/ui/list'
import { EmptyView } from '#/ui/loading'
import { Toasts } from '#/ui/toast'
import { BookWordRow } from './BookWordRow'
import styles from './WordListView.module.css'

interface WordListViewProps {
  words: WordsByStatus
  group: WordGroup
  /** Whether every word has its definition below it. */
  isDefined: boolean
  isCurrent: boolean
  selected: string | undefined
  /** Without a word none is chosen any more. */
  onSelect: (word?: string) => void
  /** The list scrolls to it, once for each object. */
  found: Pick<GlossaryWord, 'word'> | undefined
}

/** The words of one tab. */
export function WordListView({ words, group, isDefined, isCurrent, selected, onSelect, found }: WordListViewProps) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const items = useStore(words, ({ groups }) => groups[group])
  const list = useRef<VirtualListHandle>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each search that finds a word
  useLayoutEffect(() => {
    const index = items.findIndex(({ word }) => word === found?.word)
    if (index >= 0) list.current?.scrollToIndex(index, { align: 'center' })
  }, [found])

  // The page opens with the list in sight; its neighbours, which a finger may pull in, follow a moment later.
  const isDrawn = useDeferredValue(true, isCurrent)

  if (!isDrawn) return null
  if (items.length === 0) return <EmptyView text={sprintf('No Data')} />
  const relearn = async (item: GlossaryWord) => {
    if (!(await words.relearn(item))) showToast(sprintf('Operation failed, please try again'), { align: 'bottom' })
  }
  return (
    <ScrollView>
      <p className={styles.head}>
        <bdi>{sprintf('%s words', items.length)}</bdi>
      </p>
      <VirtualList ref={list} items={items} keyOf={({ id, word }) => id || word}>
        {(item) => (
          <BookWordRow
            item={item}
            isSelected={item.word === selected}
            isDefined={isDefined || item.word === selected}
            onTap={() => onSelect(item.word === selected ? undefined : item.word)}
            onRelearn={group === 'all' || group === 'unseen' ? undefined : relearn}
          />
        )}
      </VirtualList>
      <div className={styles.foot} />
    </ScrollView>
  )
}
