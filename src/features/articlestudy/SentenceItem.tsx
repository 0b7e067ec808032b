import { type KeyboardEvent, type MouseEvent, memo, useCallback, useSyncExternalStore } from 'react'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { FavoriteIcon } from '#/ui/motion'
import type { TouchedPlace } from './ArticleGestures'
import type { HeardPlace } from './HeardPlace'
import { InteractiveSentence } from './InteractiveSentence'
import styles from './SentenceItem.module.css'
import { findPlace } from './useArticleGestures'

interface SentenceItemProps {
  sentence: ArticleSentence
  index: number
  isCollected: boolean
  isTranslationShown: boolean
  collectedWords: ReadonlySet<string>
  /** The word that is looked up. */
  selectedPart?: number
  place: HeardPlace
  isHeardShown: boolean
  /** Without hearts, and words that can be touched. */
  isPlain: boolean
  /** For the keyboard and screen readers. */
  onTap: (place: TouchedPlace) => void
  /** How often the learner has wanted to collect it or let it go. */
  favoriteCount: number
  onFavoriteTap: (index: number) => void
  /** Makes the change, with the heart that shows it. */
  onFavoriteChange: (index: number) => void
}

/** A sentence of an article, with its translation. Only the one that is heard follows the voice. */
export const SentenceItem = memo((item: SentenceItemProps) => {
  const { sentence, index, isCollected, place, isHeardShown, isPlain, onTap } = item
  const follow = useCallback((listener: () => void) => place.followRow(index, listener), [place, index])
  const progressIndex = useSyncExternalStore(follow, () =>
    place.state.index === index ? place.state.partIndex : undefined,
  )
  const isCurrent = progressIndex !== undefined
  return (
    <li
      className={styles.item}
      data-sentence={index}
      aria-current={isCurrent}
      onClick={(event: MouseEvent) => event.detail === 0 && tell(event.target, onTap)}
      onKeyDown={(event: KeyboardEvent) => {
        if (event.key !== 'Enter' && event.key !== ' ') return
        if (tell(event.target, onTap)) event.preventDefault()
      }}
    >
      {!isPlain && (
        <FavoriteIcon
          isFavorite={isCollected}
          visible={(isCurrent && isHeardShown) || isCollected}
          animationTrigger={item.favoriteCount}
          onAnimationStart={() => item.onFavoriteChange(index)}
          onTap={() => item.onFavoriteTap(index)}
        />
      )}
      <div className={styles.texts}>
        <InteractiveSentence
          sentence={sentence}
          isPlain={isPlain}
          collectedWords={item.collectedWords}
          selectedIndex={item.selectedPart}
          progressIndex={(isHeardShown ? progressIndex : undefined) ?? -1}
        />
        {item.isTranslationShown && sentence.translation && (
          <p className={styles.translation} dir="auto">
            {sentence.translation}
          </p>
        )}
      </div>
    </li>
  )
})

function tell(target: EventTarget, onTap: (place: TouchedPlace) => void): boolean {
  const place = findPlace(target)
  if (place) onTap(place)
  return place !== undefined
}
