/*
 * Joins the field of a word search with a Cancel button that takes the top page off the navigator.
 */
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import { Navigator } from '#/ui/navigator'
import styles from './SearchBar.module.css'
import { WordSearchInput, type WordSearchInputProps } from './WordSearchInput'

/** The title of a search page: its field, and the way out. */
export function SearchBar(field: WordSearchInputProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  // `takesFocus` comes before the spread, so a page can still pass its own value for it.
  return (
    <search className={styles.bar}>
      <WordSearchInput takesFocus {...field} />
      <Button variant="text" className={styles.cancel} onClick={() => navigator.pop()}>
        {sprintf('Cancel')}
      </Button>
    </search>
  )
}
