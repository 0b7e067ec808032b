import type { ReactElement, ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import styles from './AudioAnimationWidget.module.css'

/** How a pronunciation button looks; "loading" while its sound is fetched. */
export type UIVoicePlayState = 'prepared' | 'loading' | 'playing'

interface AudioAnimationWidgetProps {
  state: UIVoicePlayState
  onTap: () => void
  /** Of the icon, in pixels. */
  size?: number
  /** Any CSS colour. */
  color?: string
  bgColor?: string
  /** After the icon. */
  text?: string | ReactElement
  /** After the button, outside its background. */
  trailingWidget?: ReactNode
}

/** The frames of the playing look, 200 ms each; the first is also the icon at rest. */
const frames = ['iconAudio3', 'iconAudio1', 'iconAudio2'] as const

/** Plays a pronunciation, and shows by its sound waves that it does. */
export function AudioAnimationWidget(widget: AudioAnimationWidgetProps) {
  const { state, onTap, size = 20, color = 'var(--brand-text)', bgColor, text, trailingWidget } = widget
  const sprintf = useSprintf()
  return (
    <button
      type="button"
      aria-label={text ? undefined : sprintf('word.Pronunciation')}
      aria-busy={state === 'loading'}
      className={`${styles.widget} ${CommonStyle.touchTarget}`}
      onClick={onTap}
    >
      <span
        className={text ? `${styles.button} ${styles.captioned}` : styles.button}
        style={{ color, background: bgColor, borderRadius: size }}
      >
        <span className={styles.icon} style={{ inlineSize: size, blockSize: size }} data-state={state}>
          {state === 'loading' ? (
            <Spinner size={Math.min(12, size)} />
          ) : (
            frames.map((name) => <Icon key={name} name={name} size={size} className={styles.frame} />)
          )}
        </span>
        {text}
      </span>
      {trailingWidget}
    </button>
  )
}
