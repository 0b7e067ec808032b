import { useService, useStore } from '#/base/react'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import type { WordSentenceEntry } from '#/model/words/WordSentenceEntry'
import { useSentenceCollection } from './useSentenceCollection'

/** Whether the learner keeps an example of a word among the sentences, and the way to change that. */
export function useExampleCollection(
  word: string,
  { s, t: translation }: WordSentenceEntry,
): readonly [isCollected: boolean, toggle: () => Promise<void>] {
  const collection = useSentenceCollection({ sourceType: 'word_example', sourceId: word, sourceTitle: word })
  const sentence = s?.trim() ?? ''
  const isCollected = useStore(useService(SentenceProvider), () => collection.isCollected(sentence))
  return [isCollected, () => (isCollected ? collection.remove(sentence) : collection.add({ sentence, translation }))]
}
