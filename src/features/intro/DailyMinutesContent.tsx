import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { dailyMinutes } from '#/model/intro/OnboardingProfileStore'
import { IntroCard, IntroStep } from './IntroStep'

const descriptions = {
  5: 'A quick win you can finish even on busy days.',
  10: 'A steady daily habit with one focused lesson.',
  15: 'Enough time for deeper listening and review.',
} as const satisfies Record<(typeof dailyMinutes)[number], TextKey>

interface DailyMinutesContentProps {
  selected: number | undefined
  onSelect: (minutes: number) => void
}

export function DailyMinutesContent({ selected, onSelect }: DailyMinutesContentProps) {
  const sprintf = useSprintf()
  return (
    <IntroStep
      title={sprintf('How much time can you learn each day?')}
      subtitle={sprintf('We will recommend a first step that fits your available time.')}
    >
      {dailyMinutes.map((minutes) => (
        <IntroCard
          key={minutes}
          title={sprintf('%s minutes', minutes)}
          description={sprintf(descriptions[minutes])}
          isSelected={minutes === selected}
          onTap={() => onSelect(minutes)}
        />
      ))}
    </IntroStep>
  )
}
