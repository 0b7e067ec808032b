import { useRef, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SearchExperimentAssignment } from '#/model/telemetry/SearchExperimentAssignment'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import type { SearchInputHandle } from '#/views/search/SearchInput'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { HistoryView } from './HistoryView'
import { SearchBar } from './SearchBar'
import { useSearchTelemetry } from './useSearchTelemetry'
import { useWordSearch } from './useWordSearch'
import { WordLists } from './WordLists'
import { ZeroResultCtaCard } from './ZeroResultCtaCard'

interface UnifiedSearchPageProps {
  /** What to begin with. */
  keyword: string
}

/** The search of the home page. What it finds opens above it. */
export function UnifiedSearchPage({ keyword }: UnifiedSearchPageProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const search = useWordSearch(keyword)
  const { session, openWord } = useSearchTelemetry(search)
  const [variant] = useState(useService(SearchExperimentAssignment).currentOrCachedVariantOrControl)
  const input = useRef<SearchInputHandle>(null)
  const open = (name: string) => {
    openWord()
    navigateToWordPage(navigator, name)
  }
  return (
    <BasePage title={<SearchBar ref={input} search={search} hintText={sprintf('Search words')} />} isResizedForKeyboard>
      <WordLists
        search={search}
        title={sprintf('Dictionary')}
        isDisplayOnlineSearch={(_, words) => words.length === 0}
        onOpen={open}
        emptyActions={
          variant === 'variant_a' && (
            <ZeroResultCtaCard
              onTap={(type) => session.trackZeroResultCtaClicked(type, variant)}
              onSwitchSource={() => input.current?.selectText()}
            />
          )
        }
        history={<HistoryView onOpen={open} emptyText={sprintf('No search history')} isClearedAtOnce />}
      />
    </BasePage>
  )
}
