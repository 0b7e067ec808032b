import type { Sprintf } from '#/i18n/AppLocalizations'

interface Device {
  /** False when nothing can open the address. */
  open(address: string): Promise<boolean>
}

/** Opens links outside the app, and says so when that can't be done. */
export class LinkLauncher {
  constructor(
    private readonly device: Device,
    private readonly toasts: { showToast(message: string): void },
    private readonly localizations: { readonly state: { readonly sprintf: Sprintf } },
  ) {}

  readonly cLaunchUrl = async (link: string): Promise<void> => {
    const { sprintf } = this.localizations.state
    const address = link.trimStart()
    // A link that only lacks its scheme is no misspelt one: it can be read against a base.
    if (!URL.canParse(address, 'app:/')) this.toasts.showToast(sprintf('Invalid link: %s', link))
    else if (!(await this.device.open(address))) this.tellUnopened(link)
  }

  readonly tellUnopened = (link: string): void => {
    const { sprintf } = this.localizations.state
    this.toasts.showToast(sprintf('Nothing here can open %s', link))
  }
}
