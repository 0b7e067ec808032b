/*
 * Picks the list of words for the player and describes it as a playlist: the words, a key and,
 * where known, what the study time counts for. Words that are handed over win and are played
 * without the database view around them. Otherwise `isLearningBook` decides between the book in
 * order and the current collection, both inside that view. Every source ends in the same
 * `WordPlayer`.
 */
import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { WordCollections } from '#/model/books/WordCollections'
import type { OrderedBook } from '#/model/learning/BookInOrder'
import { collectionKey, generateDataSourceKey } from '#/model/reading/PlayPositions'
import type { Playlist } from '#/model/wordplayer/GlossaryPlayerHandler'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { DatabasesView } from '#/views/databases/DatabasesView'
import { LearningBookView } from '#/views/wordbooks/LearningBookView'
import { WordPlayer } from './WordPlayer'

/** What another page hands over to be heard. */
export interface GlossaryPlayerParams {
  readonly words: readonly { readonly word: string }[]
  /** The article that the words come from, for which the time counts. */
  readonly articleId?: string
}

interface GlossaryPlayerPageProps extends Partial<GlossaryPlayerParams> {
  isLearningBook: boolean
}

/** Reads words aloud: those that are handed to it, or else the learning book or the learner's collection. */
export function GlossaryPlayerPage({ words, articleId, isLearningBook }: GlossaryPlayerPageProps) {
  const sprintf = useSprintf()
  // The list is built once, on the first render, and later props don't change it. Missing or empty
  // words give a falsy value, so the page falls through to the learning book or the collection.
  const [playlist] = useState(() => words?.length && listWords(words, articleId))
  if (playlist) return <WordPlayer playlist={playlist} />
  const title = sprintf('Play Mode')
  return (
    <DatabasesView title={title}>
      {isLearningBook ? (
        <LearningBookView title={title}>{(book) => <WordPlayer playlist={listBook(book)} />}</LearningBookView>
      ) : (
        <CollectionPlayer title={title} />
      )}
    </DatabasesView>
  )
}

const toTexts = (items: GlossaryPlayerParams['words']) => items.map(({ word }) => word)

/**
 * Without an article there is no `study`, so the playlist names nothing that the time would count
 * for.
 */
function listWords(items: GlossaryPlayerParams['words'], articleId: string | undefined): Playlist {
  const words = toTexts(items)
  const study = articleId ? (['article_knowledge_word', articleId, 'article'] as const) : undefined
  return { words, key: generateDataSourceKey(words), study }
}

/**
 * Time spent here counts for the id of the book, not for an article.
 */
const listBook = ({ id, words }: OrderedBook): Playlist => ({
  words,
  key: generateDataSourceKey(words),
  study: ['word_player', id, 'word'],
})

/**
 * Waits until the glossary is ready, then takes one snapshot of its words. Until then the page
 * shows the loading status and lets the learner try again.
 */
function CollectionPlayer({ title }: { title: string }) {
  const glossary = useService(GlossaryProvider)
  const books = useService(WordCollections)
  const status = useStore(glossary, (state) => state.status)
  const [playlist, setPlaylist] = useState<Playlist>()

  // As it is now: a word that the learner removes on its card stays until the player is opened again.
  if (!playlist && status === 'ready') {
    // No collection may be current; then `id` is undefined and the playlist goes without `study`.
    // The state is set during rendering, which doesn't loop because the condition above fails once
    // a playlist exists. The key is a constant here, so adding or removing words doesn't change
    // it.
    const { id } = books.state.current ?? {}
    setPlaylist({
      words: toTexts(glossary.state.items),
      key: collectionKey,
      study: id ? ['word_player', id, 'word'] : undefined,
    })
  }
  if (playlist) return <WordPlayer playlist={playlist} />
  return (
    <BasePage title={title} leading={<BackIconPanel />} decoration="right">
      <StatusView status={status} onRetry={() => void glossary.refreshData()}>
        {null}
      </StatusView>
    </BasePage>
  )
}
