import { useIsMounted, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import type { SentenceSource } from '#/model/sentences/SentenceSource'
import { Toasts } from '#/ui/toast'

interface Answers {
  readonly added: TextKey
  readonly failed: TextKey
}

interface Found {
  readonly sentence: string
  readonly translation?: string | null
  readonly sourcePosition?: string
}

const usual: Answers = { added: 'Added to Sentence Library', failed: 'Failed to add sentence' }

/** Keeps sentences from one place among the learner's, or no longer does, and tells what came of it. */
export function useSentenceCollection(source: SentenceSource, answers = usual) {
  const sprintf = useSprintf()
  const sentences = useService(SentenceProvider)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  const tell = (answer: TextKey) => isMounted.current && showToast(sprintf(answer))

  return {
    isCollected: (sentence: string) => sentences.isSentenceExistWithSource(sentence, source),
    async add({ translation, ...sentence }: Found) {
      const isKept = await sentences.addSentence({
        ...source,
        ...sentence,
        translation: translation?.trim() || undefined,
      })
      tell(isKept ? answers.added : answers.failed)
    },
    /** Where a sign shows that it is gone, only a failure needs words. */
    async remove(sentence: string, { isShown = false } = {}) {
      const isGone = await sentences.removeSentenceBySentenceTextWithSource(sentence, source)
      if (!isGone) tell('Operation failed, please try again')
      else if (!isShown) tell('Removed from Collection')
    },
  }
}
