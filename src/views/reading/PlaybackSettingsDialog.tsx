import type { ReactNode } from 'react'
import { useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import {
  intervalOptions,
  loopCountOptions,
  type OptionTable,
  speedMultiplierOptions,
} from '#/model/reading/readingSettings'
import type { StoredRecord } from '#/model/settings/StoredRecord'
import { SwitchOption } from '#/ui/dialog'
import { Slider } from '#/ui/style'
import styles from './PlaybackSettingsDialog.module.css'

interface Reading {
  readonly speedMultiplier: string
  /** Only players that read a list have these two. */
  readonly interval?: string
  readonly loopCount?: string
}

type SwitchName<Settings> = { [Name in keyof Settings]: Settings[Name] extends boolean ? Name : never }[keyof Settings]

interface PlaybackSettingsDialogProps<Settings extends Reading> {
  provider: StoredRecord<Settings>
  /** Where each item is heard once, without a pause. */
  isSpeedOnly?: boolean
  /** What can be turned on and off, under the titles of its sections. */
  switches: { readonly [Title in TextKey]?: { readonly [Name in SwitchName<Settings>]?: TextKey } }
}

/** The content of a player's settings sheet. */
export function PlaybackSettingsDialog<Settings extends Reading>({
  provider,
  isSpeedOnly = false,
  switches,
}: PlaybackSettingsDialogProps<Settings>) {
  const sprintf = useSprintf()
  const settings = useStore(provider, (state) => state)
  const change = (values: Reading | object) => provider.change(values as Partial<Settings>)
  const { speedMultiplier, interval, loopCount } = settings
  return (
    <div className={styles.settings}>
      <OptionSection
        title={sprintf('Speed')}
        table={speedMultiplierOptions}
        value={speedMultiplier}
        onChange={(speedMultiplier) => change({ speedMultiplier })}
        isSimplified
      />
      {interval !== undefined && !isSpeedOnly && (
        <OptionSection
          title={sprintf('Interval (second)')}
          table={intervalOptions}
          value={interval}
          onChange={(interval) => change({ interval })}
        />
      )}
      {loopCount !== undefined && !isSpeedOnly && (
        <OptionSection
          title={sprintf('Loop Count (times)')}
          table={loopCountOptions}
          value={loopCount}
          onChange={(loopCount) => change({ loopCount })}
        />
      )}
      {(Object.entries(switches) as [TextKey, Record<string, TextKey>][]).map(([title, texts]) => (
        <Section key={title} title={sprintf(title)}>
          {Object.entries(texts).map(([name, text]) => (
            <SwitchOption
              key={name}
              title={sprintf(text)}
              value={settings[name as keyof Settings] as boolean}
              onChange={(isOn) => change({ [name]: isOn })}
            />
          ))}
        </Section>
      ))}
    </div>
  )
}

interface SectionProps {
  title: string
  value?: string
  children: ReactNode
}

const Section = ({ title, value, children }: SectionProps) => (
  <section className={styles.section}>
    <div className={styles.head}>
      <h3>{title}</h3>
      {value !== undefined && <bdi className={styles.value}>{value}</bdi>}
    </div>
    {children}
  </section>
)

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
    <Section title={title} value={label(value)}>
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
    </Section>
  )
}
