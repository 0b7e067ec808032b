import { useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { DictationMode, TypingDictationSettings } from '#/model/typing/TypingDictationSettings'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'
import { HideSettings } from './HideSettings'
import { TypingSoundSettings } from './TypingSoundSettings'

const modeTitles: Readonly<Record<DictationMode, TextKey>> = {
  hide_all: 'Hide All',
  hide_vowels: 'Hide Vowels',
  hide_consonants: 'Hide Consonants',
  hide_random: 'Hide Random',
}

interface TypingSettingsDialogProps {
  /** Those of the exercise, which follows them at once. */
  dictationSettings: TypingDictationSettings
  /** Whether the learner may turn dictation on and off here. */
  showDictationToggle: boolean
}

/** The content of the settings sheet of typing exercises. */
export function TypingSettingsDialog({ dictationSettings, showDictationToggle }: TypingSettingsDialogProps) {
  const sprintf = useSprintf()
  const { dictationEnabled, longPressHintEnabled, mode } = useStore(dictationSettings, (state) => state)

  return (
    <>
      <TypingSoundSettings />
      <GroupView title={showDictationToggle ? undefined : sprintf('Dictation Mode')} padding="0">
        <GroupPanel padding="0">
          {showDictationToggle && (
            <ItemTile
              type="switchItem"
              title={sprintf('Dictation Mode')}
              value={dictationEnabled}
              onTap={(isOn) => dictationSettings.setDictationEnabled(isOn)}
            />
          )}
          {dictationEnabled && (
            <HideSettings
              titles={modeTitles}
              mode={mode}
              onModeChange={(mode) => dictationSettings.setDictationMode(mode)}
              longPressHintEnabled={longPressHintEnabled}
              onLongPressHintChange={(isOn) => dictationSettings.setLongPressHintEnabled(isOn)}
            />
          )}
        </GroupPanel>
      </GroupView>
    </>
  )
}
