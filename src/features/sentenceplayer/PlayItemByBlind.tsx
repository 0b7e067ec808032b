/*
 * Shows five bars while the player is going on, and headphones otherwise. The sentence isn't even
 * passed in, so nothing can give it away.
 */
import { useStore } from '#/base/react'
import { isGoingOn } from '#/model/reading/ReadingHandler'
import type { SentencePlayerHandler } from '#/model/sentenceplayer/SentencePlayerHandler'
import { LineIcon, signs } from '#/ui/icon'
import styles from './PlayItemByBlind.module.css'

/** Nothing to read: only whether something is heard. */
export function PlayItemByBlind({ player }: { player: SentencePlayerHandler }) {
  // `isGoingOn` decides, not a comparison with one status. When false, the data attribute is left
  // out altogether.
  const isPlaying = useStore(player, ({ status }) => isGoingOn(status))
  return (
    <div className={styles.place}>
      <div className={styles.circle} data-playing={isPlaying || undefined}>
        {isPlaying ? (
          <div className={styles.wave}>
            {[0, 1, 2, 3, 4].map((bar) => (
              <span key={bar} />
            ))}
          </div>
        ) : (
          <LineIcon path={signs.headphones} size={64} />
        )}
      </div>
    </div>
  )
}
