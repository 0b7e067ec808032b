import { useEffect, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { Databases } from '#/data/databases/Databases'
import { DictMode } from '#/model/profile/DictMode'
import type { WordDetails } from '#/model/words/WordDetails'

/** Has a word looked up while the view is there, and again when the dictionary speaks another language or opens late. */
export function useWordDetails(details: WordDetails) {
  const [attempt, setAttempt] = useState(0)
  const language = useStore(useService(DictMode), (mode) => mode.dbLanguage)
  const isOpen = useStore(useService(Databases), ({ status }) => status === 'opening' || status === 'ready')

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them makes another answer likely
  useEffect(() => details.follow(), [details, language, isOpen, attempt])

  return { ...useStore(details, (state) => state), retry: () => setAttempt(attempt + 1) }
}
