import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import {
  LearningPlayerSettingsProvider,
  type PlayerSettings,
} from '#/model/articleplayer/LearningPlayerSettingsProvider'
import { speedMultiplierOptions } from '#/model/reading/readingSettings'
import { SwitchOption } from '#/ui/dialog'
import { OptionSection, SettingsSection, SettingsSections } from '#/views/reading/OptionSection'

type SwitchName = {
  [Name in keyof PlayerSettings]: PlayerSettings[Name] extends boolean ? Name : never
}[keyof PlayerSettings]

const general = {
  isRepeatPlay: 'player.Loop',
  showTranslation: 'Show Translated Subtitles',
  highlightCollectedWords: 'Highlight Collected Words',
} as const satisfies Partial<Record<SwitchName, TextKey>>

const practice = {
  showAutoEchoWithPlay: 'Play',
  showAutoEchoWithEcho: 'Echo',
} as const satisfies Partial<Record<SwitchName, TextKey>>

/** The content of the article player's settings sheet. */
export function PlayerSettingsDialog() {
  const sprintf = useSprintf()
  const provider = useService(LearningPlayerSettingsProvider)
  const settings = useStore(provider, (state) => state)

  const showSwitches = (texts: Partial<Record<SwitchName, TextKey>>) =>
    (Object.keys(texts) as SwitchName[]).map((name) => (
      <SwitchOption
        key={name}
        title={sprintf(texts[name] ?? 'Play')}
        value={settings[name]}
        onChange={(isOn) => provider.change({ [name]: isOn })}
      />
    ))
  return (
    <SettingsSections>
      <OptionSection
        title={sprintf('Speed')}
        table={speedMultiplierOptions}
        value={settings.speedMultiplier}
        onChange={(speedMultiplier) => provider.change({ speedMultiplier })}
        isSimplified
      />
      <SettingsSection title={sprintf('Play Settings')}>{showSwitches(general)}</SettingsSection>
      <SettingsSection title={sprintf('Practice')}>{showSwitches(practice)}</SettingsSection>
    </SettingsSections>
  )
}
