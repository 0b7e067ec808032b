import { useEffect, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { FailedView } from '#/ui/list'
import { Navigator, useRoute } from '#/ui/navigator'
import { TodayWordsSkeleton } from './TodayWordsSkeleton'

type Card = typeof import('./TodayWordsCard')['TodayWordsCard']

/**
 * The place of today's words. They need much code and the databases, so they come after the first screen, and not before
 * home is seen: a page that was opened by its address has it all to itself.
 */
export function TodayWordsPlace() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const isInSight = useStore(navigator, () => navigator.stack.findLast(({ kind }) => kind === 'page')?.id === id)
  const [isFailed, setIsFailed] = useState(false)
  const [Card, setCard] = useState<Card>()
  useEffect(() => {
    if (isInSight && !isFailed)
      import('./TodayWordsCard').then(
        ({ TodayWordsCard }) => setCard(() => TodayWordsCard),
        () => setIsFailed(true),
      )
  }, [isInSight, isFailed])

  return (
    <section aria-label={sprintf("Today's words")}>
      {Card ? <Card /> : isFailed ? <FailedView onRetry={() => setIsFailed(false)} /> : <TodayWordsSkeleton />}
    </section>
  )
}
