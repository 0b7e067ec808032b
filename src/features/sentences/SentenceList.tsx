import { useMemo, useState } from 'react'
import { useLatest, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SentenceProvider, searchSentences } from '#/model/sentences/SentenceProvider'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'
import { Button } from '#/ui/controls'
import { ScrollView, VirtualList } from '#/ui/list'
import { EmptyView, StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { SearchView } from '#/views/search/SearchView'
import styles from './SentenceList.module.css'
import { SentenceListItem } from './SentenceListItem'

interface SentenceListProps {
  /** Reads the listed sentences aloud from one of them on. */
  onPlay: (sentences: readonly UserSentenceBookSentence[], index: number) => void
}

/** The sentences in use under a search, which answers with every letter. */
export function SentenceList({ onPlay }: SentenceListProps) {
  const sprintf = useSprintf()
  const provider = useService(SentenceProvider)
  const { status, items } = useStore(provider, (state) => state)
  const [query, setQuery] = useState('')
  const found = useMemo(() => searchSentences(items, query), [items, query])
  const latest = useLatest({ found, onPlay })

  const refresh = () => provider.refreshData({ forceRemote: true })
  const draw = useMemo(
    () => (sentence: UserSentenceBookSentence) => {
      const play = () => latest.current.onPlay(latest.current.found, latest.current.found.indexOf(sentence))
      return <SentenceListItem sentence={sentence} onPlay={play} />
    },
    [latest],
  )
  return (
    <ScrollView onRefresh={refresh}>
      {/* What was read once stays, also when it can't be read again. */}
      <StatusView status={items.length > 0 ? 'ready' : status} onRetry={() => void refresh()}>
        {items.length > 0 && <SearchView className={styles.search} value={query} onChange={setQuery} />}
        {items.length === 0 ? (
          <NoSentences />
        ) : found.length === 0 ? (
          <EmptyView isSearch text={sprintf('Search results are empty.')} />
        ) : (
          <VirtualList items={found} keyOf={({ id }) => id} rowHeight={108}>
            {draw}
          </VirtualList>
        )}
        <div className={styles.end} />
      </StatusView>
    </ScrollView>
  )
}

function NoSentences() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  return (
    <EmptyView text={sprintf('No sentences yet')} hint={sprintf('Add sentences from articles or manually')}>
      <Button begins onClick={() => navigator.popToRouteOrNavigate()}>
        {sprintf('Go to Recent Article')}
      </Button>
    </EmptyView>
  )
}
