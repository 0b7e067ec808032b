import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { HistoryView } from './HistoryView'
import { SearchBar } from './SearchBar'
import { useWordSearch } from './useWordSearch'
import { WordLists } from './WordLists'

interface UnifiedSearchPageProps {
  /** What to begin with. */
  keyword: string
}

/** The search of the home page. What it finds opens above it. */
export function UnifiedSearchPage({ keyword }: UnifiedSearchPageProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { search, text, changeText } = useWordSearch(keyword)
  const open = (name: string) => navigateToWordPage(navigator, name)
  return (
    <BasePage
      title={<SearchBar hintText={sprintf('Search words')} value={text} onChange={changeText} />}
      isResizedForKeyboard
    >
      <WordLists
        search={search}
        title={sprintf('Dictionary')}
        isDisplayOnlineSearch={(_, words) => words.length === 0}
        onOpen={open}
        history={<HistoryView onOpen={open} emptyText={sprintf('No search history')} isClearedAtOnce />}
      />
    </BasePage>
  )
}
