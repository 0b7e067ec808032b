/** The network that asks, as the web server in front tells. One customer has countless addresses of IPv6, but one network. */
export function networkOf({ headers }: { readonly headers: Headers }): string | undefined {
  const address = headers.get('x-forwarded-for')?.split(',').at(-1)?.trim()
  return address?.includes('.') ? address : address?.split('::')[0]?.split(':').slice(0, 4).join(':')
}
