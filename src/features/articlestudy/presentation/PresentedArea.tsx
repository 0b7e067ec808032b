/*
 * Lays an article out with the extras for a recorded film: cover, paddings, logo, date and a
 * button for the settings. PresentedArea reads the config from RecordingUiModeSettings and hands
 * it to the small views, so a changed setting shows at once. The config alone decides on the logo
 * and the date, while the button also needs the mode to be on and no recording to run.
 */
import { type CSSProperties, type ReactNode, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService, useStore } from '#/base/react'
import { getMonthName } from '#/i18n/months'
import { useSprintf } from '#/i18n/react'
import { IconButton } from '#/ui/controls'
import { ArticleIcon } from '#/views/articles/articleIcons'
import { useGround } from './ground'
import styles from './PresentedArea.module.css'
import { RecordingUiModeSettings, type UiConfig } from './RecordingUiModeSettings'
import { useCoverAddress } from './useCoverAddress'

interface PresentedAreaProps {
  /**
   * With a film, the cover image is left out even if one is chosen.
   */
  hasFilm: boolean
  /** The screen is being recorded: nothing invites to change the settings. */
  isRecording: boolean
  onSettings: () => void
  /** The article with its controls. */
  children: ReactNode
}

/** An article as it is shown in films of the app; as always while nobody makes one. */
export function PresentedArea({ hasFilm, isRecording, onSettings, children }: PresentedAreaProps) {
  const sprintf = useSprintf()
  const { isEnabled, config } = useStore(useService(RecordingUiModeSettings), (state) => state)
  const { paddingTop, paddingRight, paddingBottom, paddingLeft } = config
  // Sixteen units make one rem, so a fontSize of 20 gives 1.25rem and the text scales with the
  // root's font size. The cast is needed because CSSProperties has no custom properties.
  const size = { '--sentence-size': `${config.fontSize / 16}rem` } as CSSProperties
  return (
    <div className={styles.area} style={{ ...useGround(), ...size }}>
      {config.coverImagePath && !hasFilm && <CoverImageView key={config.coverImagePath} config={config} />}
      <div className={styles.content} style={{ paddingTop, paddingRight, paddingBottom, paddingLeft }}>
        {children}
      </div>
      {config.showLogo && <LogoView />}
      {config.showDateOverlay && <DateOverlayView config={config} />}
      {isEnabled && !isRecording && (
        <IconButton label={sprintf('Recording Settings')} className={styles.indicator} onClick={onSettings}>
          <ArticleIcon name="videoCamera" />
        </IconButton>
      )}
    </div>
  )
}

/** Above the text, which begins below it. */
function CoverImageView({ config }: { config: UiConfig }) {
  const address = useCoverAddress(config.coverImagePath)
  // Turns true when the picture has loaded, which the styles learn from data-shown. PresentedArea
  // uses the path as the key, so another picture mounts a new view that starts with false again.
  const [isShown, setShown] = useState(false)
  return (
    <div className={styles.cover} style={{ marginTop: config.coverImagePaddingTop }} data-shown={isShown || undefined}>
      {address && <img src={address} alt="" onLoad={() => setShown(true)} />}
      {config.coverImageBottomRounded && <div className={styles.curve} />}
    </div>
  )
}

/**
 * Part of the picture only, so screen readers skip it.
 */
const LogoView = () => (
  <p className={styles.logo} aria-hidden="true">
    {'Tavrino Pro'}
  </p>
)

function DateOverlayView({ config }: { config: UiConfig }) {
  const sprintf = useSprintf()
  // The moment of the render, in the time zone of the device. Hours 0 to 11 are AM, so midnight is
  // AM and noon is PM; months count from 0 and go to getMonthName like that.
  const now = new Date(useService(Clock).now())
  const { dateOverlayTop: top, dateOverlayRight: right, dateOverlayOpacity: opacity } = config
  return (
    <div className={styles.date} style={{ top, right, opacity }}>
      {config.showAMPM && <span>{sprintf(now.getHours() < 12 ? 'AM' : 'PM')}</span>}
      <span className={styles.day}>{now.getDate()}</span>
      <span>{sprintf(getMonthName(now.getMonth()))}</span>
    </div>
  )
}
