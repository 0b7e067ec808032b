import { useSprintf } from '#/i18n/react'
import {
  intervalOptions,
  loopCountOptions,
  type ReadingSettings,
  speedMultiplierOptions,
} from '#/model/reading/readingSettings'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './SettingsCapsule.module.css'

export interface SettingsCapsuleProps {
  settings: ReadingSettings & { readonly speedMultiplier: string }
  /** Where each item is heard once, without a pause. */
  isSpeedOnly?: boolean
  onClick: () => void
}

/** Speed, pause and repetitions of a player, and the way to change them. */
export function SettingsCapsule({ settings, isSpeedOnly = false, onClick }: SettingsCapsuleProps) {
  const sprintf = useSprintf()
  const speed = speedMultiplierOptions.label(settings.speedMultiplier)
  const others = [intervalOptions.label(settings.interval), loopCountOptions.label(settings.loopCount)]
  return (
    <button
      type="button"
      title={sprintf('Play Settings')}
      className={`${styles.capsule} ${CommonStyle.touchTarget}`}
      onClick={onClick}
    >
      {[speed, ...(isSpeedOnly ? [] : others)].map((text, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: each has its place
        <span key={place}>
          <bdi>{text}</bdi>
        </span>
      ))}
    </button>
  )
}
