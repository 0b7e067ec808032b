import { type ReactNode, useEffect, useRef } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { FailedView } from './FailedView'
import { Retries, useHasFailed } from './Retries'
import { SlowHint } from './SlowHint'
import { Spinner } from './Spinner'
import styles from './StatusView.module.css'

interface StatusViewProps {
  status: 'loading' | 'ready' | 'failed'
  onRetry: () => void
  /** What went wrong, in the learner's language. */
  failure?: string
  /** `Placeholders` that look like the content, for a page of cards. They are there at once. */
  placeholders?: ReactNode
  /** The content, once it is there. */
  children: ReactNode
}

/**
 * Content that is loaded first: a spinner or placeholders until then, and a way to try again when it couldn't be. Content that is there in
 * a moment comes without the spinner flashing up.
 */
export function StatusView({ status, onRetry, failure, placeholders, children }: StatusViewProps) {
  const sprintf = useSprintf()
  const round = useStore(useService(Retries), (state) => state.round)
  const lastRound = useRef(round)
  const hasFailed = useHasFailed(status)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what fails later has been asked for in this round
  useEffect(() => {
    if (round !== lastRound.current && status === 'failed') onRetry()
    lastRound.current = round
  }, [round])
  if (status === 'ready') return children
  if (hasFailed) return <FailedView text={failure} onRetry={onRetry} />
  if (placeholders)
    return (
      <div role="status" aria-label={sprintf('Loading...')}>
        {placeholders}
        <div className={styles.below}>
          <SlowHint />
        </div>
      </div>
    )
  return (
    <div className={styles.loading}>
      <Spinner size={30} label={sprintf('Loading...')} />
      <SlowHint />
    </div>
  )
}
