import { useEffect, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { FailedView, Placeholders } from '#/ui/loading'
import { Navigator, useRoute } from '#/ui/navigator'
import styles from './HomeLearningPlace.module.css'

type Content = typeof import('./articles/HomeLearning')['HomeLearning']

/**
 * The place of the libraries and articles. They need much code, so they come after the first screen, and not before home is
 * seen: a page that was opened by its address has it all to itself.
 */
export function HomeLearningPlace() {
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const [isFailed, setIsFailed] = useState(false)
  const [Learning, setLearning] = useState<Content>()
  // Once it is there, it isn't drawn again for every page that comes and goes.
  const isInSight = useStore(navigator, () => Learning !== undefined || navigator.page?.id === id)
  useEffect(() => {
    if (isInSight && !isFailed)
      import('./articles/HomeLearning').then(
        ({ HomeLearning }) => setLearning(() => HomeLearning),
        () => setIsFailed(true),
      )
  }, [isInSight, isFailed])

  if (Learning) return <Learning />
  if (isFailed) return <FailedView onRetry={() => setIsFailed(false)} />
  return isInSight && <Skeleton /> // which moves all the time, and would cost the page above it its smoothness
}

/** What the libraries and articles show while they load, below bars for their headings. */
const Skeleton = () => (
  <>
    <Placeholders count={1} className={styles.heading} />
    <Placeholders count={3} layout="strip" />
    <Placeholders count={1} className={styles.heading} />
    <Placeholders />
  </>
)
