import { appScheme } from './productHosts'

/** An article, album or playlist, or the list of articles, that a link asks for. */
export interface StudyLink {
  readonly kind: 'articleShare' | 'albumShare' | 'article' | 'album' | 'playlist' | 'articles'
  /** Empty for the list. */
  readonly id: string
}

export type DeepLinkAction =
  | { readonly type: 'ignore' }
  | { readonly type: 'openHome'; readonly text: string }
  | { readonly type: 'study'; readonly link: StudyLink }
  | { readonly type: 'route'; readonly routePath: string; readonly params: URLSearchParams }

/** The pages that links may open, with the parameter that a page can't do without. */
const supportedRoutes: Readonly<Record<string, string | undefined>> = {
  '/home': undefined,
  '/about': undefined,
  '/contact-us': undefined,
  '/language': undefined,
  '/web': 'url',
  '/dev': undefined,
  '/word': 'word',
  '/word/search': undefined,
  '/glossary/player': undefined,
  '/glossary/book-list': undefined,
  '/word-learning': undefined,
  '/study/settings': undefined,
  '/glossary/assessment-grade': undefined,
  '/third-party-libraries': undefined,
  '/network-diagnostics': undefined,
  '/log': undefined,
  '/myInvitation': undefined,
  '/system-notifications': undefined,
  '/system-notifications/detail': 'id',
  '/createArticle': undefined,
}

const ignore = { type: 'ignore' } as const

/** Both a shared and an own id may stand in a link; it opens one thing. */
function study(ids: Readonly<Partial<Record<StudyLink['kind'], string | null>>>): DeepLinkAction {
  for (const [kind, id] of Object.entries(ids))
    if (id) return { type: 'study', link: { kind: kind as StudyLink['kind'], id } }
  return ignore
}

/** Where the app shares something. No share has such an id. */
const sharingPages = /^\/share\/(article|sentences|album|today)$/

const sharePaths = { '/share/': 'articleShare', '/article/': 'article', '/album/share/': 'albumShare' } as const

/** Says what a link asks for: one of the app's own scheme, or a web link of a host that belongs to the app. */
export const DeepLinkResolver = {
  resolve(link: string, hosts: readonly string[]): DeepLinkAction {
    const isPrivate = link.toLowerCase().startsWith(appScheme)
    // Before version 130, Chromium finds no host in an address whose scheme isn't the web's.
    const readable = isPrivate ? `https:${link.slice(appScheme.length)}` : link
    if (!URL.canParse(readable)) return ignore
    const url = new URL(readable)
    const params = url.searchParams
    if (!isPrivate && !(/^https?:$/.test(url.protocol) && hosts.includes(url.host))) return ignore
    const route = { type: 'route', params } as const
    if (!isPrivate) {
      if (url.pathname === '/') return { type: 'openHome', text: '' } // an invitation
      for (const [start, kind] of Object.entries(sharePaths))
        if (url.pathname.startsWith(start) && !sharingPages.test(url.pathname))
          return study({ [kind]: url.pathname.slice(start.length) })
      return { ...route, routePath: url.pathname.replace('//', '/') }
    }
    const { host } = url
    if (host === 'open') return { type: 'openHome', text: params.get('text') ?? '' }
    if (host === 'article') return study({ articleShare: params.get('shareid'), article: params.get('id') })
    if (host === 'album') return study({ albumShare: params.get('shareid'), album: params.get('id') })
    if (host === 'playlist') return study({ playlist: params.get('id') })
    if (host === 'notifications') {
      const id = url.pathname.slice(1)
      return { type: 'route', routePath: '/system-notifications/detail', params: new URLSearchParams({ id }) }
    }
    if (host === 'articles') return { type: 'study', link: { kind: 'articles', id: '' } }
    return { ...route, routePath: `/${host}${url.pathname}`.replace('//', '/') }
  },

  /** The page's own spelling of the name; nothing when links may not open it, or not without what is missing here. */
  matchSupportedRoute(name: string, params: URLSearchParams): string | undefined {
    const plain = name.toLowerCase().replace(/(.)\/$/, '$1')
    const [route, needed] = Object.entries(supportedRoutes).find(([route]) => route.toLowerCase() === plain) ?? []
    return needed && !params.get(needed) ? undefined : route
  },
}
