import { useEffect } from 'react'
import { useService } from '#/base/react'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { Navigator } from '#/ui/navigator'

const pages = { article: '/article?', album: '/album?autoCollect=true&', playlist: '/articleCategory?' }

/** Opens the articles, libraries and groups that links ask for, with home below them. */
export function useStudyLinks() {
  const links = useService(DeepLinkService)
  const navigator = useService(Navigator)
  useEffect(
    () =>
      links.onStudyLink(({ kind, id }) => {
        navigator.popToRouteOrNavigate()
        if (kind === 'articles') void navigator.navigateTo('/articles')
        if (kind in pages) void navigator.navigateTo(`${pages[kind as keyof typeof pages]}id=${encodeURIComponent(id)}`)
      }),
    [links, navigator],
  )
}
