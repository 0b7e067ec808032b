import { useEffect } from 'react'
import { useService, useStore } from '#/base/react'
import { normalizeWordForMatch } from '#/base/text/words'
import type { Word } from '#/model/words/Word'
import { WordDefinitions } from '#/model/words/WordDefinitions'

/**
 * What the dictionary says of a word in a list, as soon as it is known.
 *
 * @param isWanted whether to look it up; without that only what others have looked up is known.
 */
export function useWordDefinition(word: string, isWanted = true): Word | null | undefined {
  const definitions = useService(WordDefinitions)
  const form = normalizeWordForMatch(word)
  const found = useStore(definitions, (state) => state.words.get(form))
  useEffect(() => {
    if (isWanted && found === undefined) definitions.want(word)
  }, [definitions, word, found, isWanted])
  return found
}
