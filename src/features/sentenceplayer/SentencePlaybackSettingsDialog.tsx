/*
 * Shows the playback settings as rows of options and a switch, all bound to one shared provider.
 * Each control hands the provider an object with just the field it changes, and the new state
 * returns through the store and redraws the rows. Nothing is kept locally, so closing the sheet
 * neither saves nor discards anything.
 */
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { intervalOptions, loopCountOptions, speedMultiplierOptions } from '#/model/reading/readingSettings'
import { SentencePlaybackSettingsProvider } from '#/model/sentenceplayer/SentencePlaybackSettingsProvider'
import { SwitchOption } from '#/ui/dialog'
import { OptionSection, SettingsSection, SettingsSections } from '#/views/reading/OptionSection'

/** The content of the player's settings sheet. In a dictation each sentence is heard once. */
export function SentencePlaybackSettingsDialog() {
  const sprintf = useSprintf()
  const provider = useService(SentencePlaybackSettingsProvider)
  const settings = useStore(provider, (state) => state)
  // Interval and loop count are only hidden while the mode is dictation. Their stored values
  // aren't touched here, so they show up as before when the sheet is drawn in another mode. Speed
  // and the spoken translation are offered in each mode.
  return (
    <SettingsSections>
      <OptionSection
        title={sprintf('Speed')}
        table={speedMultiplierOptions}
        value={settings.speedMultiplier}
        onChange={(speedMultiplier) => provider.change({ speedMultiplier })}
        isSimplified
      />
      {settings.playMode !== 'dictation' && (
        <>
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
        </>
      )}
      <SettingsSection title={sprintf('Play Settings')}>
        <SwitchOption
          title={sprintf('Read Sentence Translation')}
          value={settings.readTranslationEnable}
          onChange={(readTranslationEnable) => provider.change({ readTranslationEnable })}
        />
      </SettingsSection>
    </SettingsSections>
  )
}
