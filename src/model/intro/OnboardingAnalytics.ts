import type { Services } from '#/base/Services'
import { SensorsAnalyticsService } from '#/model/telemetry/SensorsAnalyticsService'
import type { OnboardingAnswers, OnboardingProfile } from './OnboardingProfileStore'
import type { OnboardingRecommendation } from './OnboardingRecommendation'

/** Tells how far learners get with the questions of their first day. Steps are counted from 1. */
export class OnboardingAnalytics {
  static make = ({ get }: Services) => new OnboardingAnalytics(get(SensorsAnalyticsService))

  constructor(private readonly analytics: Pick<SensorsAnalyticsService, 'track'>) {}

  started() {
    this.analytics.track('onboarding_started')
  }

  stepCompleted(step: number, answers: OnboardingAnswers) {
    this.analytics.track('onboarding_step_completed', { step, ...answers })
  }

  skipped(step: number) {
    this.analytics.track('onboarding_skipped', { step })
  }

  completed({ goal, level, daily_minutes }: OnboardingProfile, durationMs: number) {
    this.analytics.track('onboarding_completed', { goal, level, daily_minutes, duration_ms: durationMs })
  }

  recommendationShown(profile: OnboardingProfile | undefined, recommendation: OnboardingRecommendation) {
    const answers = profile && { goal: profile.goal, level: profile.level }
    this.analytics.track('onboarding_recommendation_shown', { ...answers, ...describe(recommendation) })
  }

  recommendationClicked(recommendation: OnboardingRecommendation) {
    this.analytics.track('onboarding_recommendation_clicked', describe(recommendation))
  }
}

const describe = ({ contentType, contentId }: OnboardingRecommendation) => ({
  content_type: contentType,
  content_id: contentId,
})
