import type { Ref } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Navigator } from '#/ui/navigator'
import { Button } from '#/ui/style'
import { SearchInput, type SearchInputHandle } from '#/views/search/SearchInput'
import styles from './SearchBar.module.css'

interface SearchBarProps {
  ref?: Ref<SearchInputHandle>
  hintText: string
  value: string
  onChange: (text: string) => void
}

/** The title of a search page: its field, and the way out. */
export function SearchBar(field: SearchBarProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  return (
    <search className={styles.bar}>
      <SearchInput takesFocus {...field} />
      <Button variant="text" className={styles.cancel} onClick={() => navigator.pop()}>
        {sprintf('Cancel')}
      </Button>
    </search>
  )
}
