import { serviceOrigin } from '#/data/network/domains'

/** Where the services answer: on hosts of their own under the domain or, without one, in folders of the page's origin. */
export interface Site {
  readonly domain: string
  readonly origin: string
}

/** The hosts of what only gets fetched, for as long as the configuration names no others. */
export function getFileHosts({ domain, origin }: Site) {
  return domain
    ? {
        assets: serviceOrigin('assets', domain),
        resources: serviceOrigin('resource', domain),
        pages: `https://${domain}`,
      }
    : {
        assets: `${origin}/assets-host`,
        resources: `${origin}/assets-host/dictionary`,
        pages: `${origin}/assets-host`,
      }
}
