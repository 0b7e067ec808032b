import { DeepLinkResolver } from './DeepLinkResolver'

/**
 * The link behind the address with which the app starts. No web page owns a link scheme, so "/?link=tavrino://about" carries
 * such links; what is shared has addresses of its own, which no page of the app has.
 */
export function getStartLink(address: URL): string | undefined {
  // Browsers hand an installed app only schemes that begin so.
  if (address.pathname === '/') return address.searchParams.get('link')?.replace(/^web\+/i, '') || undefined
  return DeepLinkResolver.resolve(address.href, [address.host]).type === 'study' ? address.href : undefined
}
