interface Device {
  /** False when nothing can open the address. */
  open(address: string): boolean
}

/** Opens a link outside the app, and says so when that can't be done. */
export function cLaunchUrl(link: string, device: Device, toasts: { showToast(message: string): void }): void {
  const address = link.trimStart()
  // A link that only lacks its scheme is no misspelt one: it can be read against a base.
  if (!URL.canParse(address, 'app:/')) toasts.showToast(`无效链接: ${link}`)
  else if (!device.open(address)) toasts.showToast(`无法打开 ${link}`)
}
