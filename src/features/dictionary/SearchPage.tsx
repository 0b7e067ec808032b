import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { SearchBar } from './SearchBar'
import { useWordSearch } from './useWordSearch'
import { WordLists } from './WordLists'

interface SearchPageProps {
  /** What to begin with. */
  keyword: string
}

/** Looks words up, and makes room for the one that was chosen. */
export function SearchPage({ keyword }: SearchPageProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const search = useWordSearch(keyword)
  return (
    <BasePage title={<SearchBar search={search} hintText={sprintf('Search')} />} isResizedForKeyboard>
      <WordLists
        search={search}
        hasPullToRefresh
        title={sprintf('Dictionary')}
        isDisplayOnlineSearch={(_, words) => words.length === 0}
        // The way back from the word leads home, however many searches led to it.
        onOpen={(name) => navigateToWordPage(navigator, name, { clearStack: true, above: '/home' })}
      />
    </BasePage>
  )
}
