import { useState } from 'react'
import { SearchView } from './SearchView'

/** From so many on, looking for one takes too long. */
const searchedFrom = 20

interface ListSearchProps {
  /** How many there are without a search. */
  count: number
  onSearch: (keyword: string) => Promise<unknown>
  /** For the space around it. */
  className?: string
}

/** The search of a long list. It stays until it is cleared, though removals may have made the list short. */
export function ListSearch({ count, onSearch, className }: ListSearchProps) {
  const [text, setText] = useState('')
  const [isSearched, setSearched] = useState(false)
  const search = (keyword: string) => {
    setSearched(keyword !== '')
    return onSearch(keyword)
  }
  if (count < searchedFrom && !isSearched) return null
  return <SearchView value={text} onChange={setText} onSearch={search} className={className} />
}
