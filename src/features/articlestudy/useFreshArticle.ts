import { useEffect, useRef, useState } from 'react'
import { Clock } from '#/base/Clock'
import { afterDrawing, useService } from '#/base/react'
import type { Article } from '#/model/articles/Article'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import { useArticle } from '#/views/articles/useArticle'
import { useIsSeen } from '#/views/studytime/useIsSeen'

const refreshMs = 30_000
/** Who comes back sooner sees the same. */
const shortestMs = 5000

interface FoundArticle {
  readonly article: Article | undefined
  /** Why there is none: nobody has it for this learner any more, or it can't be asked for. */
  readonly missing: 'gone' | 'unreached' | undefined
  readonly retry: () => Promise<void>
}

/** An article, with what the server has to say of it while the learner looks at it. */
export function useFreshArticle(id: string): FoundArticle {
  const repository = useService(ArticleRepository)
  const clock = useService(Clock)
  const article = useArticle(id)
  const isSeen = useIsSeen()
  const askedAt = useRef(Number.NEGATIVE_INFINITY)
  const [missing, setMissing] = useState<FoundArticle['missing']>()

  const ask = async () => {
    askedAt.current = clock.ticks()
    setMissing(undefined)
    const answer = await repository.getStudyArticleById(id, { showError: false })
    if (!answer.ok) setMissing(answer.error.kind === 'refused' ? 'gone' : 'unreached')
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest `ask` does
  useEffect(() => {
    if (!isSeen) return
    const refresh = () => void (clock.ticks() - askedAt.current >= shortestMs && ask())
    const callOff = article ? afterDrawing(refresh) : refresh()
    const end = clock.every(refreshMs, refresh)
    return () => {
      callOff?.()
      end()
    }
  }, [isSeen, id, clock])

  return { article, missing: article ? undefined : missing, retry: ask }
}
