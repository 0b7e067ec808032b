import { appScheme } from './productHosts'

/** An address that begins so ends the page, which gives it to its opener. */
export interface Redirect {
  readonly scheme: string | undefined
  readonly host: string | undefined
}

/** Where a link in a web page leads: back to who opened the page, to the app itself, to another app, or on in the page. */
export function decideNavigation(address: string, { scheme, host }: Redirect): 'close' | 'app' | 'outside' | 'stay' {
  if (scheme && host && address.startsWith(`${scheme}://${host}`)) return 'close'
  const own = /^([a-z][a-z\d+.-]*:)/i.exec(address)?.[1]?.toLowerCase()
  if (own === appScheme) return 'app'
  return !own || /^(https?|data|about|asset|file):$/.test(own) ? 'stay' : 'outside'
}
