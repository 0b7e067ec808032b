/*
 * Lays out the play button and four round buttons for a lesson. Play, analysis, intensive
 * listening and echo are handed to the callbacks of the page; only the settings are dealt with
 * here. They interrupt the lesson, open a sheet and tell the page when that is done. The settings
 * store also decides which icon the settings button has.
 */
import type { ReactNode } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import CommonStyle from '#/ui/controls/common.module.css'
import type { Scrubbing } from '#/ui/gesture'
import { AssetIcon } from '#/ui/icon'
import { Sheets } from '#/ui/sheet'
import type { ArticleLesson } from './ArticleLesson'
import { PlayButton } from './PlayButton'
import styles from './PlayerBottomRow.module.css'
import { PlayerSettingsDialog } from './PlayerSettingsDialog'

interface PlayerBottomRowProps {
  lesson: ArticleLesson
  scrubbing: Scrubbing
  onToggle: () => void
  /** Explains the sentence that is heard. */
  onAnalyse: () => void
  /** Sentence by sentence, with repeats and pauses. */
  onIntensive: () => void
  /** The learner speaks after it. */
  onEcho: () => void
  /**
   * Called once the promise of the settings sheet is fulfilled, so the page can go on from the
   * interruption.
   */
  onSettingsClosed: () => void
}

/** The controls below the text. */
export function PlayerBottomRow({
  lesson,
  scrubbing,
  onToggle,
  onAnalyse,
  onIntensive,
  onEcho,
  onSettingsClosed,
}: PlayerBottomRowProps) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  // The speed is kept as text, so it is compared with '1' and not with a number. Any other speed
  // gives the settings button its other icon.
  const isUsualSpeed = useStore(
    useService(LearningPlayerSettingsProvider),
    ({ speedMultiplier }) => speedMultiplier === '1',
  )

  // The order matters: the lesson is interrupted before the sheet opens, and the page hears of the
  // end only after the await. If the sheet's promise were rejected, onSettingsClosed would not be
  // called.
  const showSettings = async () => {
    lesson.interrupt()
    await sheets.showCustomModalBottomSheet(<PlayerSettingsDialog />, { title: sprintf('Settings') })
    onSettingsClosed()
  }
  return (
    <div className={styles.row}>
      <PlayButton lesson={lesson} scrubbing={scrubbing} onToggle={onToggle} />
      <CircularButton label={sprintf('player.Analyze')} onClick={onAnalyse}>
        <AssetIcon name="ic_study_learning_ai" />
      </CircularButton>
      <CircularButton label={sprintf('Intensive')} onClick={onIntensive}>
        <AssetIcon name="ic_study_learning_intensive" />
      </CircularButton>
      <CircularButton label={sprintf('player.Echo')} onClick={onEcho}>
        <AssetIcon name="ic_study_learning_follow" />
      </CircularButton>
      <CircularButton label={sprintf('player.Set')} onClick={() => void showSettings()}>
        <AssetIcon name={isUsualSpeed ? 'ic_study_learning_set' : 'ic_study_learning_set_light'} />
      </CircularButton>
    </div>
  )
}

interface CircularButtonProps {
  label: string
  onClick: () => void
  /** The icon. */
  children: ReactNode
}

/**
 * The label is visible text inside the button and so names it for screen readers, without an
 * aria-label.
 */
const CircularButton = ({ label, onClick, children }: CircularButtonProps) => (
  <button type="button" className={`${CommonStyle.pressable} ${styles.circular}`} onClick={onClick}>
    <span className={styles.circle}>{children}</span>
    {label}
  </button>
)
