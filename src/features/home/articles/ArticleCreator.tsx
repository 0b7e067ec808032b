import { useEffect, useRef } from 'react'
import { useService } from '#/base/react'
import { ArticleImports } from '#/model/articles/ArticleImports'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { useArticleCreation } from '#/views/articles/useArticleCreation'

/** Asks for a new article, which then is in the list, whatever that was limited to. */
export function useHomeArticleCreation() {
  const create = useArticleCreation()
  const articles = useService(StudyArticleProvider)
  const imports = useService(ArticleImports)
  return async () => {
    const before = imports.state.imports.length
    const article = await create()
    if (article || imports.state.imports.length > before) await articles.limitTo({ filterType: 'create' })
  }
}

/** Does so as soon as it is there: the first screen can do without all that this needs. */
export function ArticleCreator({ onEnd }: { onEnd: () => void }) {
  const create = useHomeArticleCreation()
  const hasBegun = useRef(false)
  useEffect(() => {
    if (hasBegun.current) return
    hasBegun.current = true
    void create().finally(onEnd)
  })
  return null
}
