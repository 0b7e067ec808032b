import { type ReactNode, useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService } from '#/base/react'

/** The second tap of a double tap must not answer what the first one has brought under the finger. */
const restMs = 300

/** What the learner can answer, after a short rest. Another question needs another `key`. */
export function Answers({ className, children }: { className?: string; children: ReactNode }) {
  const clock = useService(Clock)
  const [isReady, setReady] = useState(false)
  useEffect(() => clock.after(restMs, () => setReady(true)), [clock])
  return (
    <fieldset
      className={className}
      aria-disabled={!isReady}
      onClickCapture={(event) => !isReady && event.stopPropagation()}
    >
      {children}
    </fieldset>
  )
}
