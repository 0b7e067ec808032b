/** One of the domains under which all services answer, with an address for each kind of test. */
export interface DomainConfig {
  readonly domain: string
  readonly apiPingUrl: string
  readonly audioCdnUrl: string
  readonly subtitlesCdnUrl: string
}

/** Where a service of a domain lies, such as "https://api.example.com". On the developer's own machine nothing is encrypted. */
export function serviceOrigin(service: string, domain: string): string {
  return `${/(^|\.)localhost(:\d+)?$/.test(domain) ? 'http' : 'https'}://${service}.${domain}`
}

interface DomainSettings {
  readonly TAVRINO_DOMAIN: string
  readonly TAVRINO_ALTERNATIVE_DOMAIN: string
}

/** The domains to choose from, the usual one first; none where all services answer on the page's own origin. */
export function domainConfigs(settings: DomainSettings): readonly DomainConfig[] {
  if (!settings.TAVRINO_DOMAIN) return []
  return [settings.TAVRINO_DOMAIN, settings.TAVRINO_ALTERNATIVE_DOMAIN].filter(Boolean).map((domain) => ({
    domain,
    apiPingUrl: `${serviceOrigin('api', domain)}/api/ping`,
    audioCdnUrl: `${serviceOrigin('assets', domain)}/Learn/sample/audio-female.mp3`,
    subtitlesCdnUrl: `${serviceOrigin('assets', domain)}/Learn/sample/sentence-female.json`,
  }))
}
