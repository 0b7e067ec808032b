import { useState } from 'react'
import { useStore } from '#/base/react'
import type { ArticleList } from '#/model/libraries/ArticleList'
import { SearchView } from '#/views/search/SearchView'
import type { BatchEditing } from './useBatchEditing'

/** From so many articles on, looking for one takes too long. */
const searchedFrom = 20

interface ArticleListSearchProps {
  list: ArticleList
  /** How many articles there are without a search. */
  count: number
  editing: BatchEditing
  /** For the space around it. */
  className?: string
}

/** The search of a long list. It stays until it is cleared, though removals may have made the list short. */
export function ArticleListSearch({ list, count, editing, className }: ArticleListSearchProps) {
  const [text, setText] = useState('')
  const isSearched = useStore(list, ({ filter }) => filter.keyword !== '')
  if (count < searchedFrom && !isSearched) return null
  return <SearchView value={text} onChange={setText} onSearch={editing.search} className={className} />
}
