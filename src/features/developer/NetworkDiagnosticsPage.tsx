/*
 * Runs network diagnostics at the press of a button and shows their progress, the report and a
 * choice of domains. The service opened by the page holds the state: the buttons call its run and
 * select methods, and the results come back through the store subscription. The domain buttons
 * appear once a fastest domain is known, and the hint gives way as soon as a run starts or a
 * report exists.
 */
import { useState } from 'react'
import { useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { NetworkDiagnosticsService } from '#/model/diagnostics/NetworkDiagnosticsService'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { BackIconPanel, BasePage } from '#/ui/page'
import styles from './NetworkDiagnosticsPage.module.css'

/** Tells how well the phone reaches the services, and has the app use the domain that is chosen. */
export function NetworkDiagnosticsPage() {
  const sprintf = useSprintf()
  const services = useServices()
  // The initializer function keeps one service for the life of the page. Opening it directly in
  // the body would make a new one on every render and lose the running diagnosis with its report.
  const [diagnostics] = useState(() => NetworkDiagnosticsService.open(services))
  const { status, progress, report, fastestDomain, selectedDomain } = useStore(diagnostics, (state) => state)
  // Marks the run button as busy and also holds back the hint, so that during a first run without
  // a report the progress line stands alone.
  const isRunning = status === 'running'
  return (
    <BasePage title={sprintf('Network Diagnostics')} leading={<BackIconPanel />}>
      <div className={styles.page}>
        <Button begins isBusy={isRunning} onClick={() => void diagnostics.run()}>
          {sprintf('Run Diagnostics')}
        </Button>
        <p role="status" className={styles.progress}>
          {progress}
        </p>
        {fastestDomain && (
          <section className={styles.domains}>
            <h2>{sprintf('Fastest Domain: %s', fastestDomain)}</h2>
            {diagnostics.domains.toReversed().map((domain) => (
              <Button
                key={domain}
                variant={domain === selectedDomain ? 'elevated' : 'outlined'}
                aria-pressed={domain === selectedDomain}
                onClick={() => diagnostics.select(domain)}
              >
                {sprintf('Use %s', domain)}
              </Button>
            ))}
          </section>
        )}
        {report ? (
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
          <pre className={`${styles.report} ${CommonStyle.softEdges}`} dir="ltr" tabIndex={0}>
            {report}
          </pre>
        ) : (
          !isRunning && <p className={styles.hint}>{sprintf('Click the button to start diagnostics')}</p>
        )}
      </div>
    </BasePage>
  )
}
