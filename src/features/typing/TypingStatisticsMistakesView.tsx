import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { TypingHistory } from '#/model/typing/TypingHistory'
import { TypingInputHandler } from '#/model/typing/TypingInputHandler'
import type { TypingWordMistake } from '#/model/typing/TypingStatisticsRepository'
import { Dialogs } from '#/ui/dialog'
import { Icon } from '#/ui/icon'
import { SwipeRow } from '#/ui/list'
import { EmptyView } from '#/ui/loading'
import { Toasts } from '#/ui/toast'
import { useFavoriteWord } from '#/views/words/useFavoriteWord'
import styles from './TypingStatisticsMistakesView.module.css'

/** The words with the most mistakes. */
export function TypingStatisticsMistakesView({ history }: { history: TypingHistory }) {
  const sprintf = useSprintf()
  const mistakes = useStore(history, (state) => state.mistakes)
  if (mistakes.length === 0)
    return (
      <EmptyView text={sprintf('No mistakes yet!')} hint={sprintf('Keep practicing to track your difficult words')} />
    )
  return (
    <ul className={styles.list}>
      {mistakes.map((mistake) => (
        <MistakeRow key={mistake.word} mistake={mistake} onDelete={() => history.deleteMistake(mistake.word)} />
      ))}
    </ul>
  )
}

interface MistakeRowProps {
  mistake: TypingWordMistake
  /** Answers whether it is deleted. */
  onDelete: () => Promise<boolean>
}

function MistakeRow({ mistake, onDelete }: MistakeRowProps) {
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  const { showToast } = useService(Toasts)
  const [isFavorite, toggleFavorite] = useFavoriteWord(mistake.word)

  const remove = async () => {
    const isConfirmed = await dialogs.showNoticeDialog({
      title: sprintf('Delete Mistake'),
      message: sprintf('Are you sure you want to delete %s from mistakes?', mistake.word),
      positiveText: sprintf('Delete'),
      negativeText: sprintf('Cancel'),
      isDestructive: true,
    })
    if (!isConfirmed) return
    const isDeleted = await onDelete()
    showToast(sprintf(isDeleted ? 'Mistake deleted successfully' : 'Failed to delete mistake'))
  }
  const changeFavorite = async () => {
    const message = sprintf(isFavorite ? 'Removed from favorites' : 'Added to favorites')
    showToast((await toggleFavorite()) ? message : sprintf('Operation failed, please try again'))
  }

  const actions = [
    {
      label: sprintf('Delete'),
      icon: <Icon name="delete" />,
      color: 'var(--error-strong)',
      onTap: () => void remove(),
    },
    {
      label: sprintf(isFavorite ? 'Unfavorite' : 'collect.Favorite'),
      icon: <Icon name={isFavorite ? 'collect_fill' : 'collect'} />,
      color: isFavorite ? 'var(--orange-strong)' : 'var(--collect)',
      onTap: () => void changeFavorite(),
    },
  ]
  return (
    <li>
      <SwipeRow actions={actions} paneShare={0.6}>
        <MistakeCard mistake={mistake} />
      </SwipeRow>
    </li>
  )
}

/** The rate is that of wrong keys among all. */
function MistakeCard({ mistake: { word, totalErrors, totalPractices } }: { mistake: TypingWordMistake }) {
  const sprintf = useSprintf()
  const letters = TypingInputHandler.extractLetters(word).length * totalPractices
  const errorRate = (totalErrors / Math.max(1, letters + totalErrors)) * 100
  const level = [10, 30, 50].filter((limit) => errorRate >= limit).length
  return (
    <div className={styles.card} data-level={level}>
      <div className={styles.texts}>
        <p className={styles.word} lang="en" translate="no">
          {word}
        </p>
        <p className={styles.counts}>
          <span className={styles.errors}>
            <Icon name="error" size={14} />
            <bdi>{sprintf('%s errors', totalErrors)}</bdi>
          </span>
          <span>
            <Icon name="refresh" size={14} />
            <bdi>{sprintf('%s practices', totalPractices)}</bdi>
          </span>
        </p>
      </div>
      <p className={styles.rate}>{`${errorRate.toFixed(1)}%`}</p>
    </div>
  )
}
