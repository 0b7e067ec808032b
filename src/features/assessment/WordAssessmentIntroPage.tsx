import type { ReactNode } from 'react'
import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { SpellCheckIcon } from '#/views/assessment/SpellCheckIcon'
import styles from './WordAssessmentIntroPage.module.css'

interface WordAssessmentIntroPageProps {
  /** How many words the test has. */
  batchSize: number
  /** Before the first test, which the learner can put off here; otherwise the rules are read during a test. */
  isGuide: boolean
}

/** How a test goes. */
export function WordAssessmentIntroPage({ batchSize, isGuide }: WordAssessmentIntroPageProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const buttons = (
    <div className={styles.buttons}>
      <Button begins={isGuide} onClick={() => navigator.pop(true)}>
        {isGuide ? sprintf('Start assessment batch', batchSize) : sprintf('Back to assessment')}
      </Button>
      {isGuide && (
        <Button variant="text" onClick={() => navigator.pop(false)}>
          {sprintf('Not now')}
        </Button>
      )}
    </div>
  )
  return (
    <BasePage title={sprintf('Assessment rules')} leading={<BackIconPanel />} bottomBar={buttons}>
      <div className={styles.page}>
        <span className={styles.sign}>
          <SpellCheckIcon size={44} />
        </span>
        <h2>{sprintf(isGuide ? 'Assessment guide title' : 'Assessment rules')}</h2>
        <p className={styles.count}>{sprintf('Assessment guide batch', batchSize)}</p>
        <ul className={styles.rules}>
          <Rule
            icon={<Icon name="voice" size={22} />}
            title="Assessment guide dictation title"
            body="Assessment guide dictation body"
          />
          <Rule
            icon={<Icon name="succeeded" size={22} />}
            title="Assessment guide independent title"
            body="Assessment guide independent body"
          />
          <Rule
            icon={<Icon name="refresh" size={22} />}
            title="Assessment guide relearn title"
            body="Assessment guide relearn body"
          />
        </ul>
      </div>
    </BasePage>
  )
}

function Rule({ icon, title, body }: { icon: ReactNode; title: TextKey; body: TextKey }) {
  const sprintf = useSprintf()
  return (
    <li>
      <span className={styles.icon}>{icon}</span>
      <div>
        <h3>{sprintf(title)}</h3>
        <p>{sprintf(body)}</p>
      </div>
    </li>
  )
}
