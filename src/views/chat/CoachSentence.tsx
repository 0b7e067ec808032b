import CommonStyle from '#/ui/controls/common.module.css'
import { useSentenceActionDialog } from '#/views/sentences/SentenceActionDialog'
import { useSentenceCollection } from '#/views/sentences/useSentenceCollection'
import styles from './CoachMarkdown.module.css'

const source = { sourceType: 'ai_coach' } as const
const answers = { added: 'Added to Sentence Library', failed: 'Failed to save' } as const

interface CoachSentenceProps {
  label: string
  sentence: string
  translation?: string
}

/** A sentence in a reply that the learner can hear and keep. */
export function CoachSentence({ label, sentence, translation }: CoachSentenceProps) {
  const collection = useSentenceCollection(source, answers)
  const showSentence = useSentenceActionDialog()

  const open = () => {
    const isCollected = collection.isCollected(sentence)
    void showSentence({
      sentence,
      translation,
      isCollected,
      onCollect: (translation) =>
        void (isCollected ? collection.remove(sentence) : collection.add({ sentence, translation })),
    })
  }
  return (
    <button type="button" className={`${CommonStyle.pressable} ${styles.sentence}`} onClick={open}>
      <span lang="en" dir="ltr">
        {label}
      </span>
      {translation?.trim() && <small>{translation}</small>}
    </button>
  )
}
