import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import { Icon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import styles from './TypingHintPanel.module.css'

/** One line that says what to do now. */
export function TypingHintPanel({ run }: { run: WordTypingController }) {
  const sprintf = useSprintf()
  const isFinishing = useStore(run, (state) => state.input.isComplete)
  const hasError = useStore(run, (state) => state.input.hasWordError)
  const isLongPressTold = useAlternation() && run.canShowHint
  const text = isFinishing
    ? sprintf('typing_processing')
    : hasError
      ? sprintf('typing_fix_red_letter_first')
      : isLongPressTold
        ? sprintf('long_press_to_show_hint')
        : sprintf('typing_input_instruction')
  return (
    <p className={styles.panel} role={hasError ? 'status' : undefined}>
      {isFinishing ? <Spinner size={16} /> : <Icon name="hint" size={16} />}
      {text}
    </p>
  )
}

/** False and true in turn, five seconds each. */
function useAlternation(): boolean {
  const clock = useService(Clock)
  const [isSecond, setSecond] = useState(false)
  useEffect(() => clock.every(5000, () => setSecond((before) => !before)), [clock])
  return isSecond
}
