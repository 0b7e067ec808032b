import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import styles from './TypingProgressBar.module.css'

/** How many words of the run are behind the learner. */
export function TypingProgressBar({ run }: { run: WordTypingController }) {
  const sprintf = useSprintf()
  const current = useStore(run, (state) => state.currentIndex)
  const total = run.words.length
  return (
    <div
      role="progressbar"
      aria-label={sprintf('Progress')}
      aria-valuenow={current}
      aria-valuemax={total}
      className={styles.track}
    >
      <div className={styles.fill} style={{ inlineSize: `${(current / total) * 100}%` }} />
    </div>
  )
}
