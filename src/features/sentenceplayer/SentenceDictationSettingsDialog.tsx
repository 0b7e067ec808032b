/*
 * Connects the hiding mode and the long-press hint of a dictation to their controls, below the
 * general typing sounds. The settings object is read through the store and written by its own
 * setters, so a change comes back through the subscription. There is no draft and no step to
 * confirm.
 */
import { useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { SentenceDictationMode, SentenceDictationSettings } from '#/model/typing/SentenceDictationSettings'
import { GroupPanel, GroupView } from '#/ui/panel'
import { HideSettings } from '#/views/typing/HideSettings'
import { TypingSoundSettings } from '#/views/typing/TypingSoundSettings'

/**
 * The Record type demands a title for each mode, so adding a mode to SentenceDictationMode doesn't
 * compile until it has one here.
 */
const modeTitles: Readonly<Record<SentenceDictationMode, TextKey>> = {
  sentence_hide_all: 'Hide All',
  sentence_hide_low_frequency: 'Hide Low Frequency',
  sentence_hide_high_frequency: 'Hide High Frequency',
  sentence_hide_random: 'Hide Random',
}

/** The content of the sheet with the settings of a dictation, which follows them at once. */
export function SentenceDictationSettingsDialog({ settings }: { settings: SentenceDictationSettings }) {
  const sprintf = useSprintf()
  const { mode, longPressHintEnabled } = useStore(settings, (state) => state)
  return (
    <>
      <TypingSoundSettings />
      <GroupView title={sprintf('Dictation Mode')} padding="0">
        <GroupPanel padding="0">
          <HideSettings
            titles={modeTitles}
            mode={mode}
            onModeChange={(mode) => settings.setDictationMode(mode)}
            longPressHintEnabled={longPressHintEnabled}
            onLongPressHintChange={(isOn) => settings.setLongPressHintEnabled(isOn)}
          />
        </GroupPanel>
      </GroupView>
    </>
  )
}
