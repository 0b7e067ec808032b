import { useService, useStore } from '#/base/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'

/** What a tap on the article's button will do, or why the learner has to wait. */
export function usePlayerLook(): 'play' | 'pause' | 'loading' | 'failed' {
  return useStore(useService(ArticlePlayer), ({ status }) => {
    if (status === 'loading' || status === 'buffering' || status === 'waiting') return 'loading'
    return status === 'failed' ? 'failed' : status === 'playing' ? 'pause' : 'play'
  })
}
