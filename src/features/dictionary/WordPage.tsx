/*
 * Loads one word and shows its entry below a bar that leads back into the search. The details
 * object does the loading, and the page draws whatever state it reports: the full sections once
 * the entry has a `dictId`, otherwise a status with a way to retry. Screen width decides only the
 * layout and whether the definition is repeated in the header. A word collected from the header is
 * reported to the search context that the page holds from its first render until it closes.
 */
import { type CSSProperties, useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SearchExperimentContext } from '#/model/telemetry/SearchExperimentContext'
import { WordHistoryProvider } from '#/model/words/WordHistoryProvider'
import { WordRepository } from '#/model/words/WordRepository'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BasePage, useTabletLandscape } from '#/ui/page'
import { ActivityHeaderBackground, MenuPanel } from '#/ui/panel'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { useWordErrorReport } from '#/views/reports/useWordErrorReport'
import { useSilenceAtEnd } from '#/views/voice/useSilenceAtEnd'
import { CollectibleWordHeader } from '#/views/words/CollectibleWordHeader'
import { useWordDetails } from '#/views/words/useWordDetails'
import { WordDescriptionView } from '#/views/words/WordDescriptionView'
import { WordStatusView } from '#/views/words/WordStatusView'
import { WordToggleWidget } from '#/views/words/WordToggleWidget'
import { FullDictionaryOffer } from './FullDictionaryOffer'
import { SearchPage } from './SearchPage'
import styles from './WordPage.module.css'
import { WordPageDetails } from './WordPageDetails'
import { WordSections } from './WordSections'

/** Everything about a word. */
export function WordPage({ word }: { word: string }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const reportError = useWordErrorReport()
  const repository = useService(WordRepository)
  const history = useService(WordHistoryProvider)
  const clock = useService(Clock)
  // Made once, since the details carry the loaded entry and its status: a new object with each
  // render would lose both. The word is therefore the one of the first render, and another word
  // needs a page of its own.
  const [details] = useState(() => new WordPageDetails(word, repository, history, clock))
  // `entry` is there before anything is loaded, so the bar and the header can show its word at
  // once. What tells a found word from a mere name is `dictId`.
  const { status, entry, message, retry } = useWordDetails(details)
  const isWide = useTabletLandscape()
  useSilenceAtEnd()
  const trackWordAdded = useSearchContext()

  // The header has three cases. With a `dictId` the word can be collected; without one, while
  // loading, its plain name holds the place; when loading has ended without a `dictId`, the header
  // goes and the status below speaks alone. That status also offers the full dictionary, and a
  // finished download runs `retry`, so the word is looked up again. The bar hands the length of
  // the word to the stylesheet as `--length`, which is 5 for "apple".
  return (
    <ActivityHeaderBackground>
      {!isWide && <div className={styles.ground} />}
      <BasePage
        backgroundColor="transparent"
        title={
          <div className={styles.bar}>
            <button
              type="button"
              className={`${CommonStyle.pressable} ${styles.search}`}
              aria-label={`${sprintf('Search')} ${entry.word}`}
              onClick={() => void navigator.pushNewPage(<SearchPage keyword={entry.word} />)}
            >
              <AssetIcon name="ic_search" size={20} tint="currentColor" />
              <bdi lang="en" style={{ '--length': entry.word.length } as CSSProperties}>
                {entry.word}
              </bdi>
            </button>
            <Button variant="text" className={styles.cancel} onClick={() => navigator.pop()}>
              {sprintf('Cancel')}
            </Button>
          </div>
        }
        actions={
          <div className={styles.menu}>
            <MenuPanel
              items={[{ key: 'ReportError', title: sprintf('Report error'), icon: 'report' }]}
              onSelected={() => reportError(entry)}
            />
          </div>
        }
      >
        <div className={styles.page} data-wide={isWide || undefined}>
          {(entry.dictId || status === 'loading') && (
            <div className={styles.header}>
              {entry.dictId ? (
                <CollectibleWordHeader word={entry.word} entry={entry} onAdded={() => trackWordAdded(entry.word)} />
              ) : (
                <h1 className={styles.coming} lang="en">
                  <WordToggleWidget word={entry.word} />
                </h1>
              )}
              {isWide && <WordDescriptionView text={entry.getDefinition()} />}
            </div>
          )}
          <div className={styles.content}>
            <DatabasesView>
              {entry.dictId ? (
                <WordSections entry={entry} />
              ) : (
                <WordStatusView status={status} message={message} onRetry={retry}>
                  <FullDictionaryOffer onDownloaded={retry} />
                </WordStatusView>
              )}
            </DatabasesView>
          </div>
        </div>
      </BasePage>
    </ActivityHeaderBackground>
  )
}

/** A word that is collected counts for the search that found it. */
function useSearchContext(): (word: string) => void {
  const context = useService(SearchExperimentContext)
  // Begun during the first render rather than in an effect, so that the handle exists before the
  // header can report a word. The state keeps this one handle for as long as the page is mounted.
  const [handle] = useState(() => context.beginPageContext())
  // The effect does nothing but return its cleanup, which ends the context when the page goes
  // away.
  useEffect(() => () => context.endPageContext(handle), [context, handle])
  return (word) => context.trackWordAdded(handle, word)
}
