import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { useService, useStore } from '#/base/react'
import { Databases } from '#/data/databases/Databases'
import { DictMode } from '#/model/profile/DictMode'
import type { WordSearch } from '#/model/words/WordSearch'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { FirstWordsView, useAreFirstWordsComing } from '#/views/databases/FirstWordsView'
import { HistoryView } from './HistoryView'
import { type ResultsOptions, ResultsView } from './ResultsView'

interface WordListsProps extends ResultsOptions {
  search: WordSearch
  /** In the place of the usual history. */
  history?: ReactNode
}

/** What stands below a search field: the words that it found or, while it is empty, those that were looked up before. */
export function WordLists({ search, history, ...options }: WordListsProps) {
  const state = useStore(search, (state) => state)
  const databases = useStore(useService(Databases), ({ status }) => status)
  const areFirstWordsComing = useAreFirstWordsComing()

  // An answer stays until the next one is there, so that nothing flickers at the speed of typing. The history doesn't wait
  // for databases that are being opened: that may take long, and "No Record" would look like the answer.
  const shown = useRef(state)
  const isAnswer = shown.current.status === 'ready' && (databases === 'ready' || shown.current.keyword !== '')
  if (state.status !== 'searching' || !isAnswer) shown.current = state

  // Answers from before may be missing, or in another language.
  const isOpen = databases === 'opening' || databases === 'ready'
  const language = useStore(useService(DictMode), (mode) => mode.dbLanguage)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the search reads the language itself
  useLayoutEffect(() => {
    if (isOpen) void search.refresh()
  }, [search, isOpen, language])

  return (
    <DatabasesView>
      {areFirstWordsComing && shown.current.status === 'searching' && shown.current.keyword ? (
        <FirstWordsView />
      ) : shown.current.keyword ? (
        <ResultsView {...options} search={search} shown={shown.current} />
      ) : (
        (history ?? <HistoryView onOpen={options.onOpen} />)
      )}
    </DatabasesView>
  )
}
