import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { CollectionBooks } from '#/model/books/CollectionBooks'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import type { Playlist } from '#/model/player/GlossaryPlayerHandler'
import { collectionKey, generateDataSourceKey } from '#/model/player/PlayPositions'
import { StatusView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { WordPlayer } from './WordPlayer'

/** What another page hands over to be heard. */
export interface GlossaryPlayerParams {
  readonly words: readonly { readonly word: string }[]
  /** The article that the words come from, for which the time counts. */
  readonly articleId?: string
}

/** Reads words aloud: those that are handed to it, or else the learner's collection. */
export function GlossaryPlayerPage({ words, articleId }: Partial<GlossaryPlayerParams>) {
  const [playlist] = useState(() => words?.length && listWords(words, articleId))
  return playlist ? <WordPlayer playlist={playlist} /> : <CollectionPlayer />
}

function listWords(items: GlossaryPlayerParams['words'], articleId: string | undefined): Playlist {
  const words = items.map(({ word }) => word)
  const study = articleId ? (['article_knowledge_word', articleId, 'article'] as const) : undefined
  return { words, key: generateDataSourceKey(words), study }
}

function CollectionPlayer() {
  const sprintf = useSprintf()
  const glossary = useService(GlossaryProvider)
  const books = useService(CollectionBooks)
  const status = useStore(glossary, (state) => state.status)
  const [playlist, setPlaylist] = useState<Playlist>()

  // As it is now: a word that the learner removes on its card stays until the player is opened again.
  if (!playlist && status === 'ready') {
    const { id } = books.state.currentListBook ?? {}
    const words = glossary.state.items.map(({ word }) => word)
    setPlaylist({ words, key: collectionKey, study: id ? ['word_player', id, 'word'] : undefined })
  }
  if (playlist) return <WordPlayer playlist={playlist} />
  return (
    <BasePage title={sprintf('Play Mode')} leading={<BackIconPanel />}>
      <StatusView status={status} onRetry={() => void glossary.refreshData()}>
        {null}
      </StatusView>
    </BasePage>
  )
}
