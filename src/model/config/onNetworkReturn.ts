import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { NetworkManager } from '#/data/network/NetworkManager'

/** Tells when the server may be in reach again: after a tunnel, and after a network that brought nothing. */
export const onNetworkReturn = ({ get }: Services, listener: () => void): Off =>
  get(NetworkManager).onNetwork((network) => network !== 'none' && listener())
