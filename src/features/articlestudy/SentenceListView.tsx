import { memo, type Ref, useDeferredValue, useEffect, useMemo } from 'react'
import { useService, useStore } from '#/base/react'
import { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { SentenceProvider } from '#/model/sentences/SentenceProvider'
import type { TouchedPlace } from './ArticleGestures'
import { ArticleHeaderView } from './ArticleHeaderView'
import type { HeardPlace } from './HeardPlace'
import { SentenceItem } from './SentenceItem'
import styles from './SentenceListView.module.css'
import type { TextFollower } from './TextFollower'
import { useCollectedWords } from './useCollectedWords'

/** So many fill a phone's screen. The others come after the first frame: of an hour's talk, there are a thousand. */
const firstCount = 8

interface SentencesProps {
  sentences: readonly ArticleSentence[]
  place: HeardPlace
  selected: TouchedPlace | undefined
  /** How often the learner has wanted to keep a sentence or let it go, by its index. */
  favoriteCounts: Readonly<Record<number, number>>
  isCollected: (index: number) => boolean
  /** Films of the app may do without the green that follows the voice. */
  isHeardShown: boolean
  /** Only to be read: in the first frame, which is drawn sooner so. */
  isPlain: boolean
  onTap: (place: TouchedPlace) => void
  onFavoriteTap: (index: number) => void
  onFavoriteChange: (index: number) => void
}

interface SentenceListViewProps extends SentencesProps {
  ref: Ref<HTMLDivElement>
  article: Article
  follower: TextFollower
}

/** The text of an article, all of it: so every place in it is known, and a sentence far away is found at once. */
export function SentenceListView({ ref, article, follower, ...text }: SentenceListViewProps) {
  const count = useDeferredValue(text.isPlain ? firstCount : text.sentences.length, firstCount)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the sentence that is heard may be among what has come
  useEffect(() => void follower.grow(), [follower, count])
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only watches how the text is scrolled
    <div
      ref={ref}
      className={styles.scroller}
      onScroll={({ currentTarget: { scrollTop, clientHeight, scrollHeight } }) =>
        follower.scroll(scrollTop, scrollTop + clientHeight >= scrollHeight - 1)
      }
      onScrollEnd={() => follower.rest()}
      onWheel={() => follower.leave()}
      onKeyDown={({ key }) => /^(Arrow(Up|Down)|Page|Home|End)/.test(key) && follower.leave()}
    >
      <ArticleHeaderView article={article} />
      <Sentences {...text} count={count} />
    </div>
  )
}

/** There may be hundreds, which don't follow each change of the page around them. */
const Sentences = memo(({ sentences, count, place, selected, ...list }: SentencesProps & { count: number }) => {
  const isTranslationShown = useStore(useService(LearningPlayerSettingsProvider), (state) => state.showTranslation)
  const collectedWords = useCollectedWords(sentences)
  const kept = useStore(useService(SentenceProvider), (state) => state.marks)
  // biome-ignore lint/correctness/useExhaustiveDependencies: `isCollected` looks them up among those
  const areCollected = useMemo(() => sentences.map((_, index) => list.isCollected(index)), [sentences, kept])
  return (
    <ol>
      {sentences.slice(0, count).map((sentence, index) => (
        <SentenceItem
          // biome-ignore lint/suspicious/noArrayIndexKey: each has its place
          key={index}
          sentence={sentence}
          index={index}
          isCollected={areCollected[index] ?? false}
          isTranslationShown={isTranslationShown}
          collectedWords={collectedWords}
          selectedPart={selected?.index === index ? selected.partIndex : undefined}
          place={place}
          isHeardShown={list.isHeardShown}
          isPlain={list.isPlain}
          onTap={list.onTap}
          favoriteCount={list.favoriteCounts[index] ?? 0}
          onFavoriteTap={list.onFavoriteTap}
          onFavoriteChange={list.onFavoriteChange}
        />
      ))}
    </ol>
  )
})
