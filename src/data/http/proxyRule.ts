/**
 * Which proxy the settings ask for: the developer's, else the device's, else none. A page can't choose its proxy, so this
 * is only shown; the browser follows the settings of the device.
 */
export function proxyRule(developerProxy?: string, device?: { readonly host: string; readonly port: number }): string {
  return developerProxy || (device?.host ? `PROXY ${device.host}:${device.port}` : 'DIRECT')
}
