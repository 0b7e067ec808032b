import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { DictMode } from '#/model/profile/DictMode'
import { pronunciationModes } from '#/model/profile/DictModeProfile'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { BackIconPanel, BasePage } from '#/ui/page'
import { ChoiceRow, Section } from './Section'

/** Where the learner chooses the voice that pronounces words. */
export function PronunciationSettingsPage() {
  const sprintf = useSprintf()
  const dictMode = useService(DictMode)
  const current = useStore(useService(ProfileStore), (profile) => profile.dictModeProfile.pronunciationMode)

  return (
    <BasePage title={sprintf('Voice Settings')} leading={<BackIconPanel />}>
      <Section title={sprintf('Dictionary Voice')}>
        {Object.entries(pronunciationModes).map(([mode, label]) => (
          <ChoiceRow
            key={mode}
            title={sprintf(label)}
            isSelected={mode === current}
            onSelect={() => dictMode.setPronunciationMode(mode)}
          />
        ))}
      </Section>
    </BasePage>
  )
}
