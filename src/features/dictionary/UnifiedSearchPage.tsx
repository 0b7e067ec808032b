/*
 * Shows one text field above two tabs, words and articles, which both search for what is typed
 * there. The word search owns the text: the field writes to it, the word lists read its results,
 * and the article tab gets the keyword from its state. Words opened from the results or from the
 * history take the same path, which informs the telemetry first and navigates afterwards.
 */
import { useRef, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SearchExperimentAssignment } from '#/model/telemetry/SearchExperimentAssignment'
import CommonStyle from '#/ui/controls/common.module.css'
import { Pager, TabBar } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import type { SearchInputHandle } from '#/views/search/SearchInput'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import { ArticleSearchView } from './ArticleSearchView'
import { HistoryView } from './HistoryView'
import { SearchBar } from './SearchBar'
import styles from './UnifiedSearchPage.module.css'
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
  // Held in state from the first render, so that the card for empty results neither appears nor
  // vanishes while the page is open.
  const [variant] = useState(useService(SearchExperimentAssignment).currentOrCachedVariantOrControl)
  const text = useStore(search, (state) => state.keyword)
  // Tab bar and pager share this index through `position`, so that a change in either one moves
  // the other.
  const [index, setIndex] = useState(0)
  const tabs = [sprintf('tab.Words'), sprintf('Articles')]
  const position = { index, onIndexChange: setIndex }
  // Reaches through the search bar to the field, so that the card can select the text for the
  // learner to type over.
  const input = useRef<SearchInputHandle>(null)
  // The order matters: `openWord` leaves the query in the shared context, where it has to be
  // before the page of the word begins its own.
  const open = (name: string) => {
    openWord()
    navigateToWordPage(navigator, name)
  }
  // The article view learns whether its tab is the chosen one, since the pager may draw it beside
  // the other. Outside `variant_a` the empty actions are `false`, so nothing is drawn and the
  // offer of the full dictionary doesn't count as second.
  return (
    <BasePage
      title={<SearchBar ref={input} search={search} hintText={sprintf('Search words or articles')} />}
      isResizedForKeyboard
    >
      <div className={CommonStyle.column}>
        <TabBar tabs={tabs} {...position} layout="start" />
        <div className={styles.results}>
          <Pager tabs={tabs} count={tabs.length} {...position}>
            {(tab) =>
              tab === 1 ? (
                <ArticleSearchView text={text} isShown={index === 1} />
              ) : (
                <WordLists
                  search={search}
                  title={sprintf('Dictionary')}
                  hasEmptySections={false}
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
              )
            }
          </Pager>
        </div>
      </div>
    </BasePage>
  )
}
