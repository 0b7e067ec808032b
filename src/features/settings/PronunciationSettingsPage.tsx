import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { FeatureSwitchConfig } from '#/model/config/FeatureSwitchConfig'
import { DictMode } from '#/model/profile/DictMode'
import { pronunciationModes } from '#/model/profile/DictModeProfile'
import { Button } from '#/ui/controls'
import { LineIcon, signs } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { ChoiceRow, GroupPanel, GroupView } from '#/ui/panel'
import { ArticleVoices } from './ArticleVoices'
import styles from './PronunciationSettingsPage.module.css'

/** Where the learner chooses the voices: the one that pronounces words and the one that reads articles. */
export function PronunciationSettingsPage() {
  const sprintf = useSprintf()
  const dictMode = useService(DictMode)
  const current = useStore(dictMode, (mode) => mode.pronunciationMode)
  const hasArticles = useStore(useService(FeatureSwitchConfig), (state) => state.study)

  return (
    <BasePage
      title={sprintf('Voice Settings')}
      leading={<BackIconPanel />}
      floatingButton={hasArticles && <CloneButton />}
    >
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
      {hasArticles && (
        <div className={styles.voices}>
          <ArticleVoices />
        </div>
      )}
    </BasePage>
  )
}

function CloneButton() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  return (
    <Button begins className={styles.clone} onClick={() => void navigator.navigateTo('/settings/voice/clone')}>
      <LineIcon path={signs.microphone} size={24} />
      {sprintf('Clone My Voice')}
    </Button>
  )
}
