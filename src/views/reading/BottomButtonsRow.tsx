import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { isGoingOn, type ReadingStatus } from '#/model/reading/ReadingHandler'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon, type AssetIconName } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import styles from './BottomButtonsRow.module.css'

interface BottomButtonsRowProps {
  status: ReadingStatus
  /** With what the learner wants: true for sound. */
  onPlayClick: (isPlaying: boolean) => void
  onPlayListClick: () => void
  onPlayPreClick: () => void
  onPlayNextClick: () => void
  onPlaySetClick?: () => void
  /** In the place of the settings. */
  trailing?: ReactNode
}

/** The controls of a player. Sound runs from left to right in every language. */
export function BottomButtonsRow({ status, onPlayClick, trailing, ...on }: BottomButtonsRowProps) {
  const sprintf = useSprintf()
  const isPlaying = isGoingOn(status)
  const isLoading = status === 'loading'
  return (
    <div className={styles.row} dir="ltr">
      <CircleButton label={sprintf('PlayList')} icon="ic_glossary_player_list_color" onClick={on.onPlayListClick} />
      <CircleButton label={sprintf('Previous')} icon="ic_glossary_player_pre_color" onClick={on.onPlayPreClick} />
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.play}`}
        aria-busy={isLoading}
        data-rests={(!isPlaying && !isLoading) || undefined}
        aria-label={isLoading ? sprintf('Loading...') : undefined}
        disabled={isLoading}
        onClick={() => onPlayClick(!isPlaying)}
      >
        {isLoading ? (
          <Spinner size={24} />
        ) : (
          <>
            <span key={status} className={styles.icon}>
              <AssetIcon
                name={`ic_glossary_player_${isPlaying ? 'pause' : 'play'}_color`}
                tint={isPlaying ? 'var(--brand-text)' : 'currentcolor'}
              />
            </span>
            {sprintf(isPlaying ? 'Pause' : 'Play')}
          </>
        )}
      </button>
      <CircleButton label={sprintf('Next')} icon="ic_glossary_player_next_color" onClick={on.onPlayNextClick} />
      {trailing ?? (
        <CircleButton label={sprintf('Settings')} icon="ic_glossary_set_color" onClick={() => on.onPlaySetClick?.()} />
      )}
    </div>
  )
}

interface CircleButtonProps {
  label: string
  icon: AssetIconName
  onClick: () => void
}

const CircleButton = ({ label, icon, onClick }: CircleButtonProps) => (
  <IconButton label={label} className={styles.circle} onClick={onClick}>
    <AssetIcon name={icon} />
  </IconButton>
)
