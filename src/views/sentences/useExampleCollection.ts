import { useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import { Toasts } from '#/ui/toast'

/** Whether the learner keeps an example of a word among the sentences, and the way to change that. */
export function useExampleCollection(
  word: string,
  { s, t }: WordSentenceEntry,
): readonly [isCollected: boolean, toggle: () => Promise<void>] {
  const sprintf = useSprintf()
  const sentences = useService(SentenceProvider)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  const sentence = s?.trim() ?? ''
  const source = { sourceType: 'word_example', sourceId: word } as const
  const isCollected = useStore(sentences, () => sentences.isSentenceExistWithSource(sentence, source))

  const remove = async () => {
    const isGone = await sentences.removeSentenceBySentenceTextWithSource(sentence, source)
    return isGone ? 'Removed from Collection' : 'Operation failed, please try again'
  }
  const add = async () => {
    const isKept = await sentences.addSentence({
      ...source,
      sentence,
      sourceTitle: word,
      translation: t?.trim() || undefined,
    })
    return isKept ? 'Added to Sentence Library' : 'Failed to add sentence'
  }
  const toggle = async () => {
    const message = await (isCollected ? remove() : add())
    if (isMounted.current) showToast(sprintf(message))
  }
  return [isCollected, toggle]
}
