import type { TextKey } from '#/i18n/AppLocalizations'
import type { OnboardingProfile } from './OnboardingProfileStore'

/** What a new learner is advised to do first. */
export interface OnboardingRecommendation {
  readonly contentType: 'glossary' | 'sentence_library' | 'home_learning'
  readonly contentId: string
  readonly title: TextKey
  readonly description: TextKey
  readonly route: string
}

const words = { contentType: 'glossary', route: '/home/glossary?showBackButton=true' } as const
const sentences = { contentType: 'sentence_library', route: '/sentence-library?showBackButton=true' } as const
const home = { contentType: 'home_learning', route: '/home' } as const

const fallback: OnboardingRecommendation = {
  ...home,
  contentId: 'default_home',
  title: "Start with today's learning list",
  description: 'Open the learning home and pick a short article to finish in minutes.',
}

const byGoal: ReadonlyMap<string, OnboardingRecommendation> = new Map([
  [
    'exam_score_improvement',
    {
      ...words,
      contentId: 'exam_words',
      title: 'Build an exam word foundation',
      description: 'Start from a focused word list before moving into articles.',
    },
  ],
  [
    'travel_abroad',
    {
      ...sentences,
      contentId: 'travel_sentences',
      title: 'Practice useful travel sentences',
      description: 'Pick sentence drills for ordering, directions, and hotels.',
    },
  ],
  [
    'career_advancement',
    {
      ...sentences,
      contentId: 'work_sentences',
      title: 'Warm up with workplace expressions',
      description: 'Use sentence practice for meetings, email, and business topics.',
    },
  ],
  [
    'daily_communication',
    {
      ...sentences,
      contentId: 'daily_sentences',
      title: 'Start with everyday conversation',
      description: 'Build a small daily habit with practical sentence practice.',
    },
  ],
  [
    'hobby_interests',
    {
      ...home,
      contentId: 'interest_articles',
      title: 'Explore a short interesting article',
      description: 'Choose a lightweight article and finish your first session today.',
    },
  ],
])

export const OnboardingRecommendationService = {
  /** What the goal suggests; who gave no answers gets what suits everybody. */
  resolve: (profile: OnboardingProfile | undefined): OnboardingRecommendation =>
    (profile && !profile.skipped && byGoal.get(profile.goal)) || fallback,
}
