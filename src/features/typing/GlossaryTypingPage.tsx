import { type ReactNode, useEffect, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { LearningBook } from '#/model/typing/LearningBook'
import { type TypingLesson, TypingLessons } from '#/model/typing/TypingLessons'
import { EmptyView, StatusView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { type Practice, TypingPractice } from './TypingPractice'

/** What another page hands over to be typed. */
export interface GlossaryTypingParams {
  readonly words: readonly { readonly word: string }[]
}

/** Typing practice with the words that are handed to it, or else with the learning book. */
export function GlossaryTypingPage({ words }: Partial<GlossaryTypingParams>) {
  const sprintf = useSprintf()
  if (!words?.length)
    return (
      <DatabasesView title={sprintf('Typing Practice')}>
        <LearningBookPractice />
      </DatabasesView>
    )
  const lesson = { words: words.map(({ word }) => word), startIndex: 0, chapter: 1, totalChapters: 1 }
  return <Practices first={lesson} />
}

function LearningBookPractice() {
  const sprintf = useSprintf()
  const services = useServices()
  const [learningBook] = useState(() => LearningBook.open(services))
  const lessons = useService(TypingLessons)
  const userId = useStore(useService(ProfileStore), ({ user }) => user?.supabaseUserId)
  const status = useStore(learningBook, (state) => state.status)
  const book = useStore(learningBook, (state) => state.book)
  // A new device gets its account, and with it its books, a moment after its first start.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another learner has another book
  useEffect(() => void learningBook.load(), [learningBook, userId])

  if (status === 'ready' && book) return <Practices key={book.id} first={lessons.open(book)} />
  return (
    <PlainPage>
      <StatusView status={status} onRetry={() => void learningBook.load()}>
        <EmptyView
          text={sprintf('No glossary book selected or no words')}
          hint={sprintf('Please add words to your glossary first')}
        />
      </StatusView>
    </PlainPage>
  )
}

function PlainPage({ children }: { children: ReactNode }) {
  return (
    <BasePage title={useSprintf()('Typing Practice')} leading={<BackIconPanel />}>
      {children}
    </BasePage>
  )
}

/** One lesson after the other, as the learner chooses them. */
function Practices({ first }: { first: TypingLesson }) {
  const [{ turn, ...practice }, setPractice] = useState({
    lesson: first,
    isDictation: false,
    autoStart: false,
    turn: 0,
  })
  const change = (next: Practice) => setPractice({ ...next, turn: turn + 1 })
  return <TypingPractice key={turn} {...practice} onChange={change} />
}
