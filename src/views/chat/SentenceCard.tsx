import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import CommonStyle from '#/ui/style/common.module.css'
import { Toasts } from '#/ui/toast'
import { useSentenceActionDialog } from '#/views/sentences/SentenceActionDialog'
import styles from './CoachMarkdown.module.css'

const source = { sourceType: 'ai_coach' } as const

interface SentenceCardProps {
  label: string
  sentence: string
  translation?: string
}

/** A sentence in a reply that the learner can hear and keep. */
export function SentenceCard({ label, sentence, translation }: SentenceCardProps) {
  const sprintf = useSprintf()
  const sentences = useService(SentenceProvider)
  const { showToast } = useService(Toasts)
  const showSentence = useSentenceActionDialog()

  const open = () => {
    const isCollected = sentences.isSentenceExistWithSource(sentence, source)
    void showSentence({
      sentence,
      translation,
      isCollected,
      async onCollect(translation) {
        if (isCollected) {
          const isGone = await sentences.removeSentenceBySentenceTextWithSource(sentence, source)
          return showToast(sprintf(isGone ? 'Removed from Collection' : 'Operation failed, please try again'))
        }
        const isKept = await sentences.addSentence({ ...source, sentence, translation })
        showToast(sprintf(isKept ? 'Add to favorites' : 'Failed to save'))
      },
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
