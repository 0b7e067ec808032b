import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { IntroSetup } from '#/model/intro/IntroSetup'
import { Button } from '#/ui/controls'
import { FailedView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import { AppLogo, BottomProgressBar } from '#/ui/panel'
import styles from './intro.module.css'

const loadingTexts = [
  'Configuring offline dictionary...',
  'Curating content for your level...',
  'Setting up your AI Coach...',
  'Personalizing your learning path...',
] as const satisfies readonly TextKey[]

const rotationMs = 2000

const messages = {
  loading: 'Resource loading',
  finishing: 'Setting up your environment',
} as const satisfies Record<string, TextKey>

/** Tells the learner what goes on until home opens. */
export function IntroAISetupPage({ onRetry }: { onRetry: () => void }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { status, progress, advice } = useStore(useService(IntroSetup), (state) => state)
  if (status === 'failed')
    return (
      <BasePage hasAppBar={false} decoration="left">
        <FailedView text={sprintf('Failed to download file')} hint={advice && sprintf(advice)} onRetry={onRetry}>
          <Button variant="text" onClick={() => navigator.pop()}>
            {sprintf('Back')}
          </Button>
        </FailedView>
      </BasePage>
    )
  return (
    <BasePage hasAppBar={false} decoration="left">
      <div className={styles.setup}>
        <div className={styles.working}>
          <div className={styles.floating}>
            <AppLogo size={120} />
          </div>
          <LoadingTexts />
        </div>
        <BottomProgressBar
          state={{
            progress,
            message: sprintf(messages[status]),
            showPercent: status === 'loading',
            isLoading: status === 'finishing',
          }}
          backgroundColor="var(--semi-transparent-black)"
        />
      </div>
    </BasePage>
  )
}

function LoadingTexts() {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const [count, setCount] = useState(0)
  useEffect(() => clock.every(rotationMs, () => setCount((count) => count + 1)), [clock])
  return (
    <div className={styles.statusTexts} role="status">
      {[count - 1, count].map((shown) => {
        const text = loadingTexts[shown % loadingTexts.length]
        return (
          text && (
            <p key={shown} aria-hidden={shown < count || undefined}>
              {sprintf(text)}
            </p>
          )
        )
      })}
    </div>
  )
}
