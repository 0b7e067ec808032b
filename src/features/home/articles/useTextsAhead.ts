import { useEffect } from 'react'
import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import { useLatest, useService } from '#/base/react'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { Device } from '#/platform/Device'

/** What stands at the top is opened most. */
const count = 3
/** The list itself and its pictures come first. */
const pauseMs = 2000

/** Has the texts of the first articles on the phone before they are opened, perhaps in a tunnel. */
export function useTextsAhead(articles: readonly Article[]) {
  const assets = useService(ArticleAssets)
  const device = useService(Device)
  const clock = useService(Clock)
  const first = articles.filter(({ status }) => status === 'DONE').slice(0, count)
  const latest = useLatest(first)
  const versions = first.map(({ id, updateTime }) => `${id} ${updateTime}`).join()
  useEffect(() => {
    if (!versions || device.isSavingData) return
    const fetchAll = async () => {
      for (const article of latest.current) await assets.fetchAhead(article)
    }
    const report = (exception: unknown) => logHandle(exception, 'A text comes only when it is opened')
    const start = () => clock.after(pauseMs, () => void fetchAll().catch(report))
    let callOff = start()
    const off = device.onNetwork((network) => {
      callOff()
      if (network !== 'none') callOff = start()
    })
    return () => {
      off()
      callOff()
    }
  }, [versions, latest, assets, device, clock])
}
