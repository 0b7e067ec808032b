import type { Services } from '#/base/Services'
import { Hosts } from '#/data/network/Hosts'
import { Device } from '#/platform/Device'
import { ArticlePlayer } from './ArticlePlayer'

/** Whether the network is to blame when the article can't be heard: there is none, or it brings nothing. */
export async function isOutOfReach({ get }: Services): Promise<boolean> {
  if (get(Device).network === 'none') return true
  const address = get(ArticlePlayer).article?.audioUrl ?? ''
  return /^https?:/.test(address) && get(Hosts).of(address).isSilent()
}
