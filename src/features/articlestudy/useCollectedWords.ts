import { useEffect, useMemo, useState } from 'react'
import { logHandle } from '#/base/log'
import { afterDrawing, useService, useStore } from '#/base/react'
import { normalizeWordForMatch } from '#/base/text/words'
import { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { WordRepository } from '#/model/words/WordRepository'
import { extractOrderedWords } from './extractOrderedWords'

type Headwords = ReadonlyMap<string, string>

const none: ReadonlySet<string> = new Set()

/** Under which words the learner finds and collects those of a text. Nothing until the dictionary has answered. */
export function useHeadwords(sentences: readonly ArticleSentence[]): Headwords | undefined {
  const dictionary = useService(WordRepository)
  const [headwords, setHeadwords] = useState<Headwords>()
  useEffect(() => {
    let isLeft = false
    let words = none
    let known: Headwords | undefined
    const find = async () => {
      try {
        words = extractOrderedWords(sentences)
        known = await dictionary.findHeadwords([...words])
        if (!isLeft) setHeadwords(known)
      } catch (exception) {
        logHandle(exception, 'Words count as collected only where they are written in the same way')
        if (!isLeft) setHeadwords(new Map())
      }
    }
    const callOff = afterDrawing(() => void find())
    // The server may explain a word that the phone didn't know, just before the learner collects it.
    const off = dictionary.wordDetailsUpdates.subscribe(() => {
      const word = normalizeWordForMatch(dictionary.wordDetailsUpdates.value?.word ?? '')
      if (words.has(word) && !known?.has(word)) void find()
    })
    return () => {
      isLeft = true
      callOff()
      off()
    }
  }, [dictionary, sentences])
  return headwords
}

/** The words of a text that are to be marked as collected, as `normalizeWordForMatch` writes them. */
export function useCollectedWords(sentences: readonly ArticleSentence[]): ReadonlySet<string> {
  const isWanted = useStore(useService(LearningPlayerSettingsProvider), (state) => state.highlightCollectedWords)
  const marks = useStore(useService(GlossaryProvider), (state) => state.marks)
  const headwords = useHeadwords(sentences)
  return useMemo(() => {
    const forms = [...(headwords ?? [])].filter(
      ([form, word]) => !marks.has(form) && marks.has(normalizeWordForMatch(word)),
    )
    if (!isWanted) return none
    return forms.length > 0 ? new Set([...marks, ...forms.map(([form]) => form)]) : marks
  }, [isWanted, marks, headwords])
}
