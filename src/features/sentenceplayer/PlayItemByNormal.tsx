import { useState } from 'react'
import CommonStyle from '#/ui/style/common.module.css'
import { InteractivePlusText } from '#/ui/wordtext'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import styles from './SentenceCard.module.css'

interface PlayItemByNormalProps {
  text: string
  translation: string | null
}

/** The sentence to read along. A word that is pressed long is explained. */
export function PlayItemByNormal({ text, translation }: PlayItemByNormalProps) {
  const showWordInfoDialog = useWordInfoDialog()
  const [selectedIndex, setSelectedIndex] = useState<number>()
  const explain = async (word: string, index: number) => {
    setSelectedIndex(index)
    await showWordInfoDialog(word)
    setSelectedIndex(undefined)
  }
  return (
    <div className={`${styles.body} ${CommonStyle.softEdges}`}>
      <div className={styles.texts}>
        <div lang="en">
          <InteractivePlusText
            text={text}
            className={styles.sentence}
            selectedIndex={selectedIndex}
            onLongPress={(word, index) => void explain(word, index)}
          />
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
