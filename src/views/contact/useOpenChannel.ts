import { useService } from '#/base/react'
import type { Feedback } from '#/model/config/Feedback'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { Navigator } from '#/ui/navigator'
import { LinkLauncher } from '#/ui/toast'
import { openWebPage } from '#/views/web/openWebPage'

/** Leads to a channel by its link, inside the app where it can; to one that is only a code, by the contact page. */
export function useOpenChannel() {
  const navigator = useService(Navigator)
  const links = useService(DeepLinkService)
  const launcher = useService(LinkLauncher)
  return (channel: Feedback) => {
    const address = channel.url.trim()
    if (address === '') void navigator.navigateTo('/contact-us', { arguments: [channel] })
    else if (links.isAppLink(address)) links.handleDeepLink(address)
    else if (channel.method?.toLowerCase() === 'webview') openWebPage(navigator, channel.name, address)
    else void launcher.cLaunchUrl(address)
  }
}
