import { useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import {
  intervalOptions,
  loopCountOptions,
  type OptionTable,
  speedMultiplierOptions,
} from '#/model/reading/readingSettings'
import { PlaybackSettingsProvider } from '#/model/wordplayer/PlaybackSettingsProvider'
import { SwitchOption } from '#/ui/dialog'
import { Slider } from '#/ui/style'
import styles from './PlaybackSettingsDialog.module.css'

const switches = {
  showPhonetic: 'Show Phonetic',
  spellWordEnable: 'Spell the word',
  readExplainEnable: 'Read Explain',
  readSentenceEnable: 'Read Sentences',
} as const satisfies Record<string, TextKey>

/** The content of the player's settings sheet. What is changed holds from the next word that is played. */
export function PlaybackSettingsDialog() {
  const sprintf = useSprintf()
  const provider = useService(PlaybackSettingsProvider)
  const settings = useStore(provider, (state) => state)
  return (
    <div className={styles.settings}>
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
      <section className={styles.section}>
        <h3>{sprintf('Play Settings')}</h3>
        {(Object.keys(switches) as (keyof typeof switches)[]).map((name) => (
          <SwitchOption
            key={name}
            title={sprintf(switches[name])}
            value={settings[name]}
            onChange={(isOn) => provider.change({ [name]: isOn })}
          />
        ))}
      </section>
    </div>
  )
}

interface OptionSectionProps {
  title: string
  table: OptionTable
  value: string
  onChange: (value: string) => void
  /** Names only the first, the middle and the last stop. */
  isSimplified?: boolean
}

/** A slider with a stop for each choice. */
function OptionSection({ title, table, value, onChange, isSimplified = false }: OptionSectionProps) {
  const { options, label } = table
  const last = options.length - 1
  const named = isSimplified ? [0, Math.floor(options.length / 2), last] : [...options.keys()]
  return (
    <section className={styles.section}>
      <div className={styles.head}>
        <h3>{title}</h3>
        <bdi className={styles.value}>{label(value)}</bdi>
      </div>
      <Slider
        label={title}
        valueText={label(value)}
        value={options.indexOf(value)}
        max={last}
        divisions={last}
        onChange={(stop) => onChange(options[Math.round(stop)] ?? value)}
      />
      <div className={styles.labels} aria-hidden="true">
        {named.map((stop) => (
          <bdi key={stop}>{label(options[stop] ?? '')}</bdi>
        ))}
      </div>
    </section>
  )
}
