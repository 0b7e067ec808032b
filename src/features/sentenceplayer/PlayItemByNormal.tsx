import CommonStyle from '#/ui/style/common.module.css'
import { ExplainedText } from '#/views/words/ExplainedText'
import styles from './SentenceCard.module.css'

interface PlayItemByNormalProps {
  text: string
  translation: string | null
}

/** The sentence to read along. A word that is pressed long is explained. */
export function PlayItemByNormal({ text, translation }: PlayItemByNormalProps) {
  return (
    <div className={`${styles.body} ${CommonStyle.softEdges}`}>
      <div className={styles.texts}>
        <div lang="en">
          <ExplainedText text={text} className={styles.sentence} />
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
