import { utf8Encode } from '#/base/encoding'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { NextWords } from '#/model/home/NextWords'
import { GlossaryWordLearningProvider } from '#/model/learning/GlossaryWordLearningProvider'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { FailedView } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { ActivityHeaderBackground } from '#/ui/panel'
import { Button } from '#/ui/style'
import { WordRow } from '#/views/books/WordRow'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { VoiceButton } from '#/views/voice/VoiceButton'
import styles from './TodayWordsCard.module.css'
import { TodayWordsSkeleton } from './TodayWordsSkeleton'

interface TodayWordsCardProps {
  stands: (address: string) => boolean
}

/** The words of the day: how many there are, which come next, and the way to learn them. */
export const TodayWordsCard = (card: TodayWordsCardProps) => (
  <DatabasesView>
    <Content {...card} />
  </DatabasesView>
)

function Content({ stands }: TodayWordsCardProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const words = useService(NextWords)
  const { next, isRefreshing } = useStore(words, (state) => state)
  const learning = useService(GlossaryWordLearningProvider)
  const { status, currentGlossaryBook, bookLearningStats, learningProgress } = useStore(learning, (state) => state)
  if (status === 'loading' || (status === 'failed' && isRefreshing)) return <TodayWordsSkeleton />
  if (status === 'failed')
    return <FailedView text={sprintf('Check your connection and try again.')} onRetry={() => void words.refresh()} />

  const { totalLearn, totalReview, completedLearn, completedReview } = learningProgress
  const left = { learn: totalLearn - completedLearn, review: totalReview - completedReview }
  const total = totalLearn + totalReview
  const openBooks = () => void navigator.navigateTo('/home/glossary?showBackButton=true')
  const start = () => void navigator.navigateTo('/word-learning')

  const state =
    left.learn + left.review > 0
      ? {
          title: sprintf("Today's words"),
          message: left.review
            ? sprintf('%1s new, %2s to review', left.learn, left.review)
            : sprintf('%s new words', left.learn),
          action: { text: sprintf('Start learning'), run: start },
        }
      : bookLearningStats.totalWords > 0
        ? {
            title: sprintf('Done for today'),
            message: sprintf('New words wait for you tomorrow.'),
            action: { text: sprintf('Learn more words'), run: openBooks },
          }
        : {
            title: sprintf('Which words do you want to learn?'),
            message: sprintf('Collect words that you look up, or choose a word book.'),
            action: {
              text: sprintf('Choose a word book'),
              run: () => void navigator.navigateTo('/glossary/book-list'),
            },
          }
  return (
    <div className={styles.card}>
      <ActivityHeaderBackground>
        <div className={styles.head}>
          <bdi className={styles.book}>{getBookDisplayName(currentGlossaryBook, sprintf)}</bdi>
          <h2>{state.title}</h2>
          <p>{state.message}</p>
          {total > 0 && (
            <div className={styles.track}>
              <div style={{ inlineSize: `${((completedLearn + completedReview) / total) * 100}%` }} />
            </div>
          )}
          {(state.action.run !== openBooks || stands('/home/glossary')) && (
            <Button className={styles.start} onClick={state.action.run}>
              {state.action.text}
            </Button>
          )}
        </div>
      </ActivityHeaderBackground>
      {next.map(({ word, description }) => (
        <WordRow
          key={word}
          word={word}
          description={description}
          trailing={<VoiceButton source={WordVoiceSource.fromText(word)} size={18} />}
          onTap={() => void navigator.navigateTo(`/word?word=${utf8Encode(word)}`)}
        />
      ))}
    </div>
  )
}
