/*
 * Decides what a touched place leads to: a word opens the dictionary, anything else in a sentence
 * opens the actions for it. Both stop the lesson first, as the analysis does. Collecting, removing
 * and the check for either go by the trimmed text of the sentence, so all three must take it from
 * the same helper.
 */
import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleTips } from '#/model/articleplayer/ArticleTips'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { createSourcePosition } from '#/model/sentences/SentenceSource'
import { Toasts } from '#/ui/toast'
import { useSentenceActionDialog } from '#/views/sentences/SentenceActionDialog'
import { useSentenceAnalysis } from '#/views/sentences/useSentenceAnalysis'
import { useSentenceCollection } from '#/views/sentences/useSentenceCollection'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import type { TouchedPlace } from './ArticleGestures'
import type { ArticleLesson } from './ArticleLesson'

/** What a learner does with single words and sentences: look them up, have them explained, and keep them. */
export function useSentenceActions(article: Article, sentences: readonly ArticleSentence[], lesson: ArticleLesson) {
  const sprintf = useSprintf()
  const tips = useService(ArticleTips)
  const { showToast } = useService(Toasts)
  const showWordInfoDialog = useWordInfoDialog()
  const showSentenceActions = useSentenceActionDialog()
  const showAnalysis = useSentenceAnalysis()
  /** The word that is looked up. */
  const [selected, setSelected] = useState<TouchedPlace>()
  const collection = useSentenceCollection({
    sourceType: 'article',
    sourceId: article.id,
    sourceTitle: article.title ?? undefined,
  })

  const lookUp = async (place: TouchedPlace, word: string) => {
    lesson.interrupt()
    tips.change({ isLongPressWordDone: true })
    // The word stays selected for as long as the dialog is open, since the next step waits for it
    // to close.
    setSelected(place)
    await showWordInfoDialog(word)
    setSelected(undefined)
  }
  // An index beyond the article gives an empty text instead of failing, which `add` then turns
  // down.
  const textOf = (index: number) => sentences[index]?.sentence.trim() ?? ''
  // The sentence's own translation stands in whenever none is passed, also when the caller passes
  // undefined, as the actions dialog may.
  const add = async (index: number, translation = sentences[index]?.translation) => {
    const sentence = textOf(index)
    if (!sentence) return showToast(sprintf('Please enter a sentence'))
    // The spread brings the sentence's other fields, such as its times; `sentenceIndex` comes last
    // so that it wins over a field of that name.
    const sourcePosition = createSourcePosition({ ...sentences[index], sentenceIndex: index })
    await collection.add({ sentence, translation, sourcePosition })
  }
  const analyse = async (index: number) => {
    // Passed on as written, not trimmed, and together with the whole list and its index.
    const sentence = sentences[index]?.sentence
    if (!sentence) return
    lesson.interrupt()
    await showAnalysis({ articleId: article.id, sentence, index, sentences })
  }
  const isCollected = (index: number) => collection.isCollected(textOf(index))

  return {
    selected,
    isCollected,
    async explain(place: TouchedPlace) {
      const sentence = sentences[place.index]
      const word = place.partIndex === undefined ? undefined : sentence?.parts?.[place.partIndex]?.part
      // Compared with undefined, as is the part index above, because index 0 is the first word. A
      // place without a word, or with a part that the sentence doesn't have, falls through to the
      // sentence: part 9 of a sentence with 6 parts opens the sentence's actions.
      if (word !== undefined) return lookUp(place, word)
      if (!sentence) return
      const collect = (translation: string | undefined) =>
        isCollected(place.index) ? collection.remove(textOf(place.index)) : add(place.index, translation)
      lesson.interrupt()
      await showSentenceActions({
        sentence: sentence.sentence,
        translation: sentence.translation,
        isCollected: isCollected(place.index),
        // The dialog hands over its translation, which is kept when the sentence is added and
        // ignored when it is removed.
        onCollect: (translation) => void collect(translation),
        onAnalysis: () => void analyse(place.index),
      })
    },
    analyse,
    /** Keeps a sentence, or no longer does. */
    toggle: (index: number) => (isCollected(index) ? collection.remove(textOf(index), { isShown: true }) : add(index)),
  }
}
