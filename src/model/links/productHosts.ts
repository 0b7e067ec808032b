import { settings } from '#/base/settings'

/** The hosts of the product's own web pages: their links belong to the app, and they may ask it for more than others. */
export const productHosts: readonly string[] = [settings.TAVRINO_DOMAIN, settings.TAVRINO_ALTERNATIVE_DOMAIN]
  .filter(Boolean)
  .flatMap((domain) => [domain, `share.${domain}`])

export const appScheme = `${settings.TAVRINO_LINK_SCHEME}:`

/** Links carry tokens and addresses within addresses: the log gets nothing behind the "?". */
export const forLog = (link: string) => link.replace(/[?#].*/s, '')
