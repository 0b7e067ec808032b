import { useService, useStore } from '#/base/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { isAwaited } from '#/platform/MediaAdapter'

/** What a tap on the article's button will do, or why the learner has to wait. */
export function usePlayerLook(): 'play' | 'pause' | 'loading' | 'failed' {
  return useStore(useService(ArticlePlayer), ({ status }) => {
    if (isAwaited(status)) return 'loading'
    return status === 'failed' ? 'failed' : status === 'playing' ? 'pause' : 'play'
  })
}
