/*
 * Shows the entries that appLogger keeps and renders again when the logger reports a change. The
 * logger owns the history, so the clear button changes it there and the page keeps no copy.
 * Entries are reversed on the way to the screen.
 */
import { useSyncExternalStore } from 'react'
import { appLogger } from '#/base/log'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import { BackIconPanel, BasePage } from '#/ui/page'
import styles from './LogPage.module.css'

/** The log's history, the newest entry first. */
export function LogPage() {
  const sprintf = useSprintf()
  // React compares the returned history by identity, so the logger must hand out the same array
  // until something changes and a new one afterwards. For that reason the reversal below uses
  // toReversed, which copies and leaves the logger's array in its order.
  const history = useSyncExternalStore(appLogger.subscribe, () => appLogger.history)
  return (
    <div className={styles.page}>
      <BasePage
        title={sprintf('Log')}
        leading={<BackIconPanel />}
        backgroundColor="var(--log-background)"
        actions={
          <Button variant="text" onClick={() => appLogger.clear()}>
            {sprintf('Clear')}
          </Button>
        }
      >
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it */}
        <ol className={styles.entries} dir="ltr" tabIndex={0}>
          {history.toReversed().map((entry) => (
            <li key={entry.id} data-level={entry.level}>
              <time>{new Date(entry.time).toLocaleTimeString('en-GB')}</time>
              <pre>{entry.text}</pre>
              {entry.exception !== undefined && <pre>{entry.stackTrace ?? entry.exception}</pre>}
            </li>
          ))}
        </ol>
      </BasePage>
    </div>
  )
}
