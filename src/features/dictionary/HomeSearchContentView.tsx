import { useService } from '#/base/react'
import { normalizeENPunctuation } from '#/base/text/normalizeENPunctuation'
import { isEnglish } from '#/base/text/patterns'
import { useSprintf } from '#/i18n/react'
import type { Word } from '#/model/words/Word'
import CommonStyle from '#/ui/controls/common.module.css'
import { Navigator } from '#/ui/navigator'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import styles from './HomeSearchContentView.module.css'
import { useWordSearch } from './useWordSearch'
import { WordLists } from './WordLists'
import { WordSearchInput } from './WordSearchInput'

/** The large search field of the home page, and the words below it. */
export function HomeSearchContentView() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const search = useWordSearch()
  return (
    <div className={CommonStyle.column}>
      <div className={styles.field}>
        <WordSearchInput search={search} look="headline" hintText={sprintf('Search ...')} />
      </div>
      <div className={styles.lists}>
        <WordLists
          search={search}
          isDisplayOnlineSearch={isDisplayOnlineSearch}
          onOpen={(name) => navigateToWordPage(navigator, name)}
        />
      </div>
    </div>
  )
}

/** For an English word, "well-known" and "a.m." included, that is not among those found. */
const isDisplayOnlineSearch = (keyword: string, words: readonly Word[]) =>
  isEnglish(normalizeENPunctuation(keyword).replaceAll(/[-.]/g, '')) &&
  words.every(({ name }) => name.toLowerCase() !== keyword.toLowerCase())
