import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { TypingAudioService } from '#/model/typing/TypingAudioService'
import {
  type DictationMode,
  dictationModes,
  type TypingDictationSettings,
} from '#/model/typing/TypingDictationSettings'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'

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
  const audio = useService(TypingAudioService)
  const sheets = useService(Sheets)
  const { keySoundEnabled, wordChangeSoundEnabled } = useStore(audio, (state) => state)
  const { dictationEnabled, longPressHintEnabled, mode } = useStore(dictationSettings, (state) => state)

  const chooseMode = async () => {
    const title = sprintf('Typing Method')
    const options = dictationModes.map((value) => ({ value, title: sprintf(modeTitles[value]) }))
    const chosen = await sheets.showOptionsPicker({ title, options, selected: mode })
    if (chosen) dictationSettings.setDictationMode(chosen)
  }

  return (
    <>
      <GroupView title={sprintf('Audio Effects')} padding="0 0 16px">
        <GroupPanel padding="0">
          <ItemTile
            type="switchItem"
            title={sprintf('Key Sound')}
            subtitle={sprintf('Play sound when typing')}
            value={keySoundEnabled}
            onTap={(isOn) => audio.change({ keySoundEnabled: isOn })}
          />
          <ItemTile
            type="switchItem"
            title={sprintf('Word Change Sound')}
            subtitle={sprintf('Play sound when completing a word')}
            value={wordChangeSoundEnabled}
            onTap={(isOn) => audio.change({ wordChangeSoundEnabled: isOn })}
          />
        </GroupPanel>
      </GroupView>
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
            <>
              <ItemTile
                type="switchItem"
                title={sprintf('Long Press Hint')}
                subtitle={sprintf('Long press word to show hidden letters')}
                value={longPressHintEnabled}
                onTap={(isOn) => dictationSettings.setLongPressHintEnabled(isOn)}
              />
              <ItemTile title={sprintf('Typing Method')} subtitle={sprintf(modeTitles[mode])} onTap={chooseMode} />
            </>
          )}
        </GroupPanel>
      </GroupView>
    </>
  )
}
