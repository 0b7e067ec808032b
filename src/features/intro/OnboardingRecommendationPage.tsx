import { useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { OnboardingAnalytics } from '#/model/intro/OnboardingAnalytics'
import { OnboardingProfileStore } from '#/model/intro/OnboardingProfileStore'
import { OnboardingRecommendationService } from '#/model/intro/OnboardingRecommendation'
import { Button } from '#/ui/controls'
import { LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import styles from './OnboardingRecommendationPage.module.css'

const sparkle = 'M10 4l1.8 5.2L17 11l-5.2 1.8L10 18l-1.8-5.2L3 11l5.2-1.8zM18.5 3v4M16.5 5h4M18.5 16v4M16.5 18h4'

/** What to begin with, after the questions of the first day. */
export function OnboardingRecommendationPage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const analytics = useService(OnboardingAnalytics)
  const store = useService(OnboardingProfileStore)
  const [profile] = useState(() => store.read())
  const recommendation = OnboardingRecommendationService.resolve(profile)
  useEffect(() => void analytics.recommendationShown(profile, recommendation), [analytics, profile, recommendation])

  const open = (route: string) => void navigator.navigateTo(route, { clearStack: route === '/home' })
  const start = () => {
    analytics.recommendationClicked(recommendation)
    open(recommendation.route)
  }
  const hasAnswers = profile && !profile.skipped
  return (
    <BasePage hasAppBar={false} decoration="left">
      <div className={styles.page}>
        <span className={styles.sign}>
          <LineIcon path={sparkle} size={32} />
        </span>
        <h1>{sprintf('Your first recommendation is ready')}</h1>
        <p>
          {sprintf(
            hasAnswers
              ? 'Based on your goal, level, and daily time, start here first.'
              : 'No problem. We picked a safe default so you can start now.',
          )}
        </p>
        <section className={styles.card}>
          <h2>{sprintf(recommendation.title)}</h2>
          <p>{sprintf(recommendation.description)}</p>
        </section>
        <div className={styles.ways}>
          <Button begins onClick={start}>
            {sprintf('Start learning')}
          </Button>
          <Button variant="text" onClick={() => open('/home')}>
            {sprintf('Back to home')}
          </Button>
        </div>
      </div>
    </BasePage>
  )
}
