import { memo, type ReactNode, useCallback, useLayoutEffect, useMemo, useRef } from 'react'
import { useAfterDrawing, useLatest, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Word } from '#/model/words/Word'
import { WordHistoryProvider } from '#/model/words/WordHistoryProvider'
import type { WordSearch } from '#/model/words/WordSearch'
import { ScrollView, type ScrollViewHandle, VirtualList } from '#/ui/list'
import { EmptyView, StatusView } from '#/ui/loading'
import { ListItem } from '#/views/words/ListItem'
import { FullDictionaryOffer } from './FullDictionaryOffer'
import { OnlineSearch } from './OnlineSearch'
import { SectionHeading } from './SectionHeading'
import styles from './WordLists.module.css'

export interface ResultsOptions {
  /** Opens the page of a word. */
  onOpen: (name: string) => void
  /** Whether to offer a look on the server, for a text that found these words. */
  isDisplayOnlineSearch: (keyword: string, words: readonly Word[]) => boolean
  hasPullToRefresh?: boolean
  /** What the learner can do when nothing is found. */
  emptyActions?: ReactNode
  /** Above the words, unless the page itself is called so. */
  title?: string
  /** Whether headings stand where nothing is found, too. */
  hasEmptySections?: boolean
}

interface ResultsViewProps extends ResultsOptions {
  search: WordSearch
  /** Of the search's states, the one to show. */
  shown: WordSearch['state']
}

/** As many as a tall phone shows above its keyboard. They come first, since the learner waits for them with each letter. */
const rowsInSight = 8

/** Out of sight at first: they neither hold up the others nor the next letter. */
const FurtherRows = memo(({ words, onTap }: { words: readonly Word[]; onTap: (word: Word) => void }) => (
  <VirtualList items={words} keyOf={({ name }) => name}>
    {(word) => <ListItem word={word} onTap={onTap} />}
  </VirtualList>
))

export const ResultsView = memo(function ResultsView(view: ResultsViewProps) {
  const { search, shown, onOpen, isDisplayOnlineSearch, hasEmptySections = true, ...look } = view
  const sprintf = useSprintf()
  const history = useService(WordHistoryProvider)
  const scroll = useRef<ScrollViewHandle>(null)
  const { keyword, words, similarWords, status } = shown
  const inSight = useMemo(() => words.slice(0, rowsInSight), [words])
  const further = useAfterDrawing(useMemo(() => words.slice(rowsInSight), [words]))

  // biome-ignore lint/correctness/useExhaustiveDependencies: other results begin at their first word
  useLayoutEffect(() => {
    const scroller = scroll.current?.element
    if (scroller?.hasAttribute('data-scrolled')) scroller.scrollTop = 0 // would have the page laid out once more
  }, [keyword])

  const refresh = async () => {
    await search.refresh()
    return search.state.status === 'ready'
  }
  const latest = useLatest({ history, onOpen })
  const open = useCallback(
    (word: Word) => {
      void latest.current.history.addItem(word)
      latest.current.onOpen(word.name)
    },
    [latest],
  )
  const row = (word: Word) => (
    <li key={word.name}>
      <ListItem word={word} onTap={open} />
    </li>
  )
  const hasHeadings = hasEmptySections || words.length > 0
  const heading = look.title && hasHeadings && <SectionHeading title={look.title} />
  const tips = sprintf('Spelling tip(s)')
  const hasTips = similarWords.length > 0
  const onlineSearch = isDisplayOnlineSearch(keyword, words) && (
    <OnlineSearch text={keyword} title={hasHeadings && !hasTips && tips} />
  )
  return (
    <ScrollView ref={scroll} onRefresh={look.hasPullToRefresh ? refresh : undefined}>
      <StatusView status={status === 'searching' ? 'loading' : status} onRetry={refresh}>
        {words.length === 0 ? (
          <div className={styles.empty}>
            {hasTips && (
              <>
                <SectionHeading title={tips} />
                <ul>{similarWords.map(row)}</ul>
              </>
            )}
            {onlineSearch}
            {heading}
            <EmptyView isSearch text={hasTips ? null : sprintf('Search results are empty.')}>
              <FullDictionaryOffer onDownloaded={() => void search.refresh()} isSecond={Boolean(look.emptyActions)} />
              {look.emptyActions}
            </EmptyView>
          </div>
        ) : (
          <div className={styles.words}>
            {heading}
            <ul>{inSight.map(row)}</ul>
            {further && words.length > rowsInSight && <FurtherRows words={further} onTap={open} />}
            {/* Above the words it would push them up and down while the learner types. */}
            {onlineSearch}
          </div>
        )}
      </StatusView>
    </ScrollView>
  )
})
