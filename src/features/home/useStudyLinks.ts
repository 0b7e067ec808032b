import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { log, logHandle } from '#/base/log'
import { useServices } from '#/base/react'
import type { Services } from '#/base/Services'
import type { StudyLink } from '#/model/links/DeepLinkResolver'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { Repeats } from '#/model/links/Repeats'
import { Navigator } from '#/ui/navigator'
import { isSamePage } from './isSamePage'

/** The page that a link asks for; nothing when it can't be had, which the learner has been told. */
async function findAddress(services: Services, { kind, id }: StudyLink): Promise<string | undefined> {
  const query = `id=${encodeURIComponent(id)}`
  if (kind === 'articles') return '/articles?filter=all'
  if (kind === 'article') return `/article?${query}`
  if (kind === 'album') return `/album?autoCollect=true&${query}`
  if (kind === 'playlist') return `/articleCategory?${query}`
  const { findShared } = await import('./articles/openShared')
  return findShared(services, { kind, id })
}

/** Opens the articles, libraries and groups that links ask for, with home below them. */
export function useStudyLinks() {
  const services = useServices()
  const [repeats] = useState(() => new Repeats(services.get(Clock)))
  useEffect(() => {
    const navigator = services.get(Navigator)
    const open = async (link: StudyLink) => {
      const key = `${link.kind}:${link.id}`
      if (repeats.isRepeat(key)) return log(`Skip duplicate deep link: ${key}`)
      const address = await findAddress(services, link)
      if (address === undefined || isSamePage(navigator.page?.settings.name ?? '', address)) return
      navigator.popToRouteOrNavigate()
      void navigator.navigateTo(address)
    }
    return services.get(DeepLinkService).onStudyLink((link) => {
      open(link).catch((exception) => logHandle(exception, 'A link can’t be opened'))
    })
  }, [services, repeats])
}
