/** Where the players of other sites lie. */
export interface FilmHosts {
  readonly youTube: string
  /** Any small picture of the site's picture host tells whether the site can be reached. */
  readonly youTubeIcon: string
  readonly bilibili: string
  /** Bilibili's own player hears nothing of what a page tells it, and tells nothing. */
  readonly canSteerBilibili: boolean
}

interface SiteSettings {
  readonly TAVRINO_FILM_SITES: string
  readonly TAVRINO_DOMAIN: string
}

/** Stand-ins are only there where all services answer on the page's own origin. */
export const hasRealFilmSites = ({ TAVRINO_FILM_SITES, TAVRINO_DOMAIN }: SiteSettings) =>
  TAVRINO_FILM_SITES === 'real' || TAVRINO_DOMAIN !== ''

/**
 * The real sites, or the pages of the local backend that stand in for them. Those lie on the machine's other name, so that
 * they are as foreign to the app as the real ones.
 */
export function filmHosts(settings: SiteSettings, { protocol, hostname, port, origin }: URL): FilmHosts {
  if (hasRealFilmSites(settings))
    return {
      youTube: 'https://www.youtube-nocookie.com',
      youTubeIcon: 'https://i.ytimg.com/favicon.ico',
      bilibili: 'https://player.bilibili.com',
      canSteerBilibili: false,
    }
  const otherNames: Readonly<Record<string, string>> = { localhost: '127.0.0.1', '127.0.0.1': 'localhost' }
  const other = otherNames[hostname]
  const host = other ? `${protocol}//${other}${port && `:${port}`}` : origin
  return {
    youTube: `${host}/standins/youtube`,
    youTubeIcon: `${host}/standins/youtube/favicon.ico`,
    bilibili: `${host}/standins/bilibili`,
    canSteerBilibili: true,
  }
}
