import { useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { EmptyView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { type Practice, TypingPractice } from './TypingPractice'

/** What another page hands over to be typed. */
export interface GlossaryTypingParams {
  readonly words: readonly { readonly word: string }[]
}

/** Typing practice: of the words that are handed to it. */
export function GlossaryTypingPage({ words }: GlossaryTypingParams) {
  const sprintf = useSprintf()
  const [practice, setPractice] = useState<Practice>(() => ({
    lesson: { words: words.map(({ word }) => word), startIndex: 0, chapter: 1, totalChapters: 1 },
    isDictation: false,
    autoStart: false,
  }))
  const [turn, setTurn] = useState(0)
  if (practice.lesson.words.length === 0)
    return (
      <BasePage title={sprintf('Typing Practice')} leading={<BackIconPanel />}>
        <EmptyView text={sprintf('No words available')} hint={sprintf('Please add words to your glossary first')} />
      </BasePage>
    )
  return (
    <TypingPractice
      key={turn}
      {...practice}
      onChange={(next) => {
        setPractice(next)
        setTurn(turn + 1)
      }}
    />
  )
}
