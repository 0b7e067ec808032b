import { useService, useStore } from '#/base/react'
import type { Sprintf } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { getBookDisplayName } from '#/model/books/bookTexts'
import { type Today, TodayWords } from '#/model/home/TodayWords'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { FailedView } from '#/ui/list'
import { Navigator } from '#/ui/navigator'
import { ActivityHeaderBackground, ProgressTrack } from '#/ui/panel'
import { Button } from '#/ui/style'
import { WordRow } from '#/views/books/WordRow'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { describeProgress } from '#/views/learning/describeProgress'
import { useLearnMore } from '#/views/learning/useLearnMore'
import { VoiceButton } from '#/views/voice/VoiceButton'
import { navigateToWordPage } from '#/views/words/navigateToWordPage'
import styles from './TodayWordsCard.module.css'
import { TodayWordsSkeleton } from './TodayWordsSkeleton'

/** The words of the day: how many there are, which come next, and the way to learn them. */
export const TodayWordsCard = () => (
  <DatabasesView>
    <Content />
  </DatabasesView>
)

function Content() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const learnMore = useLearnMore()
  const words = useService(TodayWords)
  const { status, today } = useStore(words, (state) => state)
  if (status === 'failed') return <FailedView onRetry={() => void words.refresh()} />
  if (!today) return <TodayWordsSkeleton />

  const { title, message, button, address } = describe(today, sprintf)
  const { totalSteps, completedSteps } = today
  return (
    <div className={styles.card}>
      <ActivityHeaderBackground>
        <div className={styles.head}>
          <bdi className={styles.book}>{getBookDisplayName(today.book, sprintf)}</bdi>
          <h2>{title}</h2>
          <p>{message}</p>
          {totalSteps > 0 && <ProgressTrack value={completedSteps} total={totalSteps} className={styles.track} />}
          <Button
            begins
            className={styles.start}
            onClick={() => void (address ? navigator.navigateTo(address) : learnMore())}
          >
            {button}
          </Button>
        </div>
      </ActivityHeaderBackground>
      {today.words.map(({ word, description }) => (
        <WordRow
          key={word}
          word={word}
          description={description}
          trailing={<VoiceButton source={WordVoiceSource.fromText(word)} size={18} />}
          onTap={() => navigateToWordPage(navigator, word)}
        />
      ))}
    </div>
  )
}

/** What there is to do today, and where. Without an address, more words are brought. */
function describe(
  today: Today,
  sprintf: Sprintf,
): { title: string; message: string; button: string; address?: string } {
  const { learnCount, reviewCount, unseenCount, dueCount, totalWords } = today
  if (learnCount + reviewCount > 0) {
    const left =
      learnCount === 0
        ? sprintf('%s words to review', reviewCount)
        : reviewCount === 0
          ? sprintf('%s new words', learnCount)
          : sprintf('%1s new, %2s to review', learnCount, reviewCount)
    const progress = describeProgress(today, sprintf)
    return {
      title: sprintf("Today's words"),
      message: progress ? `${left} · ${progress}` : left,
      button: sprintf(progress ? 'Continue' : 'Start learning'),
      address: '/word-learning',
    }
  }
  if (unseenCount > 0 || dueCount > 0)
    return {
      title: sprintf('Done for today'),
      message:
        dueCount > 0
          ? sprintf('%s words are still waiting for review', dueCount)
          : sprintf('New words wait for you tomorrow.'),
      button: sprintf('Learn more words'),
    }
  const choice = { button: sprintf('Choose a word book'), address: '/glossary/book-list' }
  return totalWords > 0
    ? { title: sprintf('Done for today'), message: sprintf('You have met all words of this book.'), ...choice }
    : {
        title: sprintf('Which words do you want to learn?'),
        message: sprintf('Collect words that you look up, or choose a word book.'),
        ...choice,
      }
}
