import { utf8Encode } from '#/base/encoding'
import { settings } from '#/base/settings'

interface Roads {
  readonly navigateTo: (routeName: string) => unknown
  readonly handleDeepLink: (link: string) => unknown
}

/** Follows a link of the app's own content: to a web page inside the app, to what an app link asks for, or to a route. */
export function handleUrlNavigation(link: string, { navigateTo, handleDeepLink }: Roads): void {
  if (link === '') return
  if (link.startsWith(`${settings.TAVRINO_LINK_SCHEME}://`)) handleDeepLink(link)
  else navigateTo(/^https?:\/\//.test(link) ? `/web?url=${utf8Encode(link)}` : link)
}
