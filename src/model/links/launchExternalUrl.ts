import { logError } from '#/base/log'
import { settings } from '#/base/settings'

/** False when nothing can open the address: the device only lets through what content may open. */
type Open = (address: string) => Promise<boolean>

export const isAlipayScheme = (scheme: string) => /^(alipays|alipay|alipayqr)$/i.test(scheme)

const schemeOf = (address: string) => /^([a-z][a-z\d+.-]*):/i.exec(address)?.[1] ?? ''

/** The plain address behind an Android one such as "intent://pay#Intent;scheme=shop;end", or else what it names for browsers. */
export function convertAndroidIntentToSchemeUrl(address: string): string | undefined {
  const [, target = '', rest] = /^intent:\/\/(.*?)#Intent;(.*)$/s.exec(address) ?? []
  const find = (name: string) =>
    rest
      ?.split(';')
      .findLast((part) => part.startsWith(`${name}=`))
      ?.slice(name.length + 1)
  const scheme = find('scheme')
  if (scheme) return `${scheme}://${target}`
  try {
    return decodeURIComponent(find('S.browser_fallback_url') ?? '') || undefined
  } catch {
    return undefined
  }
}

/** Opens an address in another app. Where the payment app can't be opened, its web page gets the link. */
export async function launchExternalUrl(address: string, open: Open): Promise<boolean> {
  const target = address.startsWith('intent://') ? convertAndroidIntentToSchemeUrl(address) : address
  if (!target) return false
  try {
    if (await open(target)) return true
    const page = settings.TAVRINO_PAYMENT_PAGE
    return (
      page !== '' && isAlipayScheme(schemeOf(target)) && (await open(`${page}/?scheme=${encodeURIComponent(target)}`))
    )
  } catch (exception) {
    logError(`launchExternalUrl failed: ${exception}`)
    return false
  }
}
