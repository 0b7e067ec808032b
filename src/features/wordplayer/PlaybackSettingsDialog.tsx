/*
 * Lists the playback settings as three tables of options, for speed, interval and loop count,
 * followed by a group of switches. All values are read from the settings provider and each change
 * goes straight back to it, so there is no draft and nothing to confirm. The change in the
 * provider's state then renders the controls anew.
 */
import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { intervalOptions, loopCountOptions, speedMultiplierOptions } from '#/model/reading/readingSettings'
import { PlaybackSettingsProvider } from '#/model/wordplayer/PlaybackSettingsProvider'
import { SwitchOption } from '#/ui/dialog'
import { OptionSection, SettingsSection, SettingsSections } from '#/views/reading/OptionSection'

/**
 * Maps the name of a setting to its label. The switches appear in this order, and a further line
 * adds one. `satisfies` checks that each label is a known text, while the exact names are kept for
 * reading `settings[name]`.
 */
const switches = {
  showPhonetic: 'Show Phonetic',
  spellWordEnable: 'Spell the word',
  readExplainEnable: 'Read Explain',
  readSentenceEnable: 'Read Sentences',
} as const satisfies Record<string, TextKey>

/** The content of the player's settings sheet. What is changed holds from the next word that is played. */
export function PlaybackSettingsDialog() {
  const sprintf = useSprintf()
  // Each control passes `change` only the one field that it stands for.
  const provider = useService(PlaybackSettingsProvider)
  const settings = useStore(provider, (state) => state)
  return (
    <SettingsSections>
      <OptionSection
        title={sprintf('Speed')}
        table={speedMultiplierOptions}
        value={settings.speedMultiplier}
        onChange={(speedMultiplier) => provider.change({ speedMultiplier })}
        isSimplified
      />
      <OptionSection
        title={sprintf('Interval (second)')}
        table={intervalOptions}
        value={settings.interval}
        onChange={(interval) => provider.change({ interval })}
      />
      <OptionSection
        title={sprintf('Loop Count (times)')}
        table={loopCountOptions}
        value={settings.loopCount}
        onChange={(loopCount) => provider.change({ loopCount })}
      />
      <SettingsSection title={sprintf('Play Settings')}>
        {(Object.keys(switches) as (keyof typeof switches)[]).map((name) => (
          <SwitchOption
            key={name}
            title={sprintf(switches[name])}
            value={settings[name]}
            onChange={(isOn) => provider.change({ [name]: isOn })}
          />
        ))}
      </SettingsSection>
    </SettingsSections>
  )
}
