import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import { ProgressTrack } from '#/ui/panel'
import styles from './TypingProgressBar.module.css'

/** How many words of the run are behind the learner. */
export function TypingProgressBar({ run }: { run: WordTypingController }) {
  const sprintf = useSprintf()
  const current = useStore(run, (state) => state.currentIndex)
  return <ProgressTrack value={current} total={run.words.length} label={sprintf('Progress')} className={styles.track} />
}
