import { useEffect, useRef, useState } from 'react'
import { useLatest } from '#/base/react'
import type { Off } from '#/base/Store'
import { whenIdle } from '#/base/timing/whenIdle'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { Spinner } from '#/ui/loading'
import styles from './LoadMore.module.css'
import { scrollerOf } from './scrollerOf'

export interface LoadMoreProps {
  /** False ends the list. It has to turn false when an answer brings nothing new, or the list asks for ever. */
  hasMore: boolean
  /** Says whether it succeeded. After a failure the learner decides about the next attempt. */
  onLoad: () => Promise<boolean>
  /** False while a part that has come isn't drawn yet: this still stands where the list ended before. */
  isAtEnd?: boolean
}

/** So long a further part waits for a quiet moment. */
const patienceMs = 300

/** The last thing in a list that comes in parts: fetches the next part just before the learner gets there. */
export function LoadMore({ hasMore, onLoad, isAtEnd = true }: LoadMoreProps) {
  const sprintf = useSprintf()
  const [status, setStatus] = useState<'idle' | 'loading' | 'failed'>('idle')
  const [loads, setLoads] = useState(0)
  const footer = useRef<HTMLDivElement>(null)
  const scroller = useRef<HTMLElement>(null)
  const latest = useLatest(onLoad)

  const load = async () => {
    let isDone = false
    setStatus('loading')
    try {
      isDone = await latest.current()
    } finally {
      setStatus(isDone ? 'idle' : 'failed')
      setLoads((count) => count + 1)
    }
  }
  const isWaiting = hasMore && isAtEnd && status === 'idle'
  // After each part anew: an observer is silent while the end stays in sight.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `load` only sets state and calls the newest `onLoad`
  useEffect(() => {
    if (!isWaiting || !footer.current) return
    scroller.current ??= scrollerOf(footer.current) // looks at styles, which takes long while the part just arrives
    let cancel: Off = () => {}
    const observer = new IntersectionObserver(
      ([entry]) => {
        cancel()
        // Beside a row that has just come, a request would be too much for one frame.
        if (entry?.isIntersecting) cancel = whenIdle(() => void load(), patienceMs)
      },
      { root: scroller.current, rootMargin: '70px' },
    )
    observer.observe(footer.current)
    return () => {
      observer.disconnect()
      cancel()
    }
  }, [isWaiting, loads])

  return (
    <div ref={footer} className={`${CommonStyle.infoTextStyle} ${styles.footer}`} role="status">
      {!hasMore ? (
        sprintf('no_more_data')
      ) : status === 'loading' ? (
        <>
          <Spinner size={16} />
          {sprintf('loading')}
        </>
      ) : (
        <button type="button" className={styles.button} onClick={() => void load()}>
          {sprintf(status === 'failed' ? 'load_failed' : 'pull_to_load')}
        </button>
      )}
    </div>
  )
}
