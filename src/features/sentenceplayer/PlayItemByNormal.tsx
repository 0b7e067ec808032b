/*
 * Shows the sentence with its words open to explanation, and below it the translation if there is
 * one. An explanation interrupts the player and lets it go on afterwards.
 */
import type { SentencePlayerHandler } from '#/model/sentenceplayer/SentencePlayerHandler'
import CommonStyle from '#/ui/controls/common.module.css'
import { useIsOnTop } from '#/ui/navigator'
import { ExplainedText } from '#/views/words/ExplainedText'
import styles from './playItems.module.css'

interface PlayItemByNormalProps {
  text: string
  translation: string | null
  player: SentencePlayerHandler
}

/** The sentence to read along. A word that is pressed long is explained, and the player waits for that. */
export function PlayItemByNormal({ text, translation, player }: PlayItemByNormalProps) {
  const isOnTop = useIsOnTop()
  const waitFor = async (explanation: Promise<void>) => {
    // A player that was at rest before the explanation stays so afterwards.
    if (!player.isGoingOn) return
    player.pause()
    await explanation
    // Much can happen during the wait: if another page lies on top by now, or the player already
    // goes on, it isn't started.
    if (isOnTop() && !player.isGoingOn) player.play()
  }
  return (
    <div className={`${styles.body} ${CommonStyle.softEdges}`}>
      <div className={styles.texts}>
        <div lang="en">
          <ExplainedText text={text} className={styles.sentence} onExplain={waitFor} />
        </div>
        {translation && (
          <p className={styles.translation} dir="auto">
            {translation}
          </p>
        )}
      </div>
    </div>
  )
}
