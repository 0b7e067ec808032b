import { useService, useStore } from '#/base/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'

/** Whether the learner collects a word, and the way to change that. */
export function useFavoriteWord(word: string): readonly [isFavorite: boolean, toggle: () => Promise<boolean>] {
  const glossary = useService(GlossaryProvider)
  const isFavorite = useStore(glossary, () => glossary.isExist(word))
  return [isFavorite, () => glossary.updateItem(word)]
}
