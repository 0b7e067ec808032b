import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { FeatureSwitchConfig } from '#/model/config/FeatureSwitchConfig'
import { DictMode } from '#/model/profile/DictMode'
import { pronunciationModes } from '#/model/profile/DictModeProfile'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupPanel, GroupView } from '#/ui/panel'
import { ArticleVoices } from './ArticleVoices'
import { ChoiceRow } from './ChoiceRow'

/** Where the learner chooses the voices: the one that pronounces words and the one that reads articles. */
export function PronunciationSettingsPage() {
  const sprintf = useSprintf()
  const dictMode = useService(DictMode)
  const current = useStore(dictMode, (mode) => mode.pronunciationMode)
  const hasArticles = useStore(useService(FeatureSwitchConfig), (state) => state.study)

  return (
    <BasePage title={sprintf('Voice Settings')} leading={<BackIconPanel />}>
      <GroupView title={sprintf('Dictionary Voice')}>
        <GroupPanel padding={0}>
          {Object.entries(pronunciationModes).map(([mode, label]) => (
            <ChoiceRow
              key={mode}
              title={sprintf(label)}
              isSelected={mode === current}
              onSelect={() => dictMode.setPronunciationMode(mode)}
            />
          ))}
        </GroupPanel>
      </GroupView>
      {hasArticles && <ArticleVoices />}
    </BasePage>
  )
}
