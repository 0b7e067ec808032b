import { useEffect } from 'react'
import { useService } from '#/base/react'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { Navigator } from '#/ui/navigator'

/** Opens the articles that links ask for, with home below them. */
export function useStudyLinks() {
  const links = useService(DeepLinkService)
  const navigator = useService(Navigator)
  useEffect(
    () =>
      links.onStudyLink(({ kind, id }) => {
        navigator.popToRouteOrNavigate()
        if (kind === 'articles') void navigator.navigateTo('/articles')
        if (kind === 'article') void navigator.navigateTo(`/article?id=${encodeURIComponent(id)}`)
      }),
    [links, navigator],
  )
}
