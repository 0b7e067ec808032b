import { useEffect, useRef } from 'react'
import { useService, useStore } from '#/base/react'
import { Databases } from '#/data/databases/Databases'
import { ProfileStore } from '#/model/profile/ProfileStore'
import type { WordSearch } from '#/model/words/WordSearch'
import { DatabasesView } from './DatabasesView'
import { HistoryView } from './HistoryView'
import { type ResultsOptions, ResultsView } from './ResultsView'

interface WordListsProps extends ResultsOptions {
  search: WordSearch
}

/** What stands below a search field: the words that it found or, while it is empty, those that were looked up before. */
export function WordLists({ search, ...options }: WordListsProps) {
  const state = useStore(search, (state) => state)
  // What is shown stays until the next answer is there, so that nothing flickers at the speed of typing.
  const shown = useRef(state)
  if (state.status !== 'searching') shown.current = state

  // Answers from before may be missing, or in another language.
  const isReady = useStore(useService(Databases), ({ status }) => status === 'ready')
  const language = useStore(useService(ProfileStore), (profile) => profile.dictModeProfile.dbLanguage)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the search reads the language itself
  useEffect(() => {
    if (isReady) void search.refresh()
  }, [search, isReady, language])

  return (
    <DatabasesView>
      {shown.current.keyword ? (
        <ResultsView {...options} search={search} shown={shown.current} />
      ) : (
        <HistoryView onOpen={options.onOpen} />
      )}
    </DatabasesView>
  )
}
