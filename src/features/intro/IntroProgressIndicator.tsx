import { useSprintf } from '#/i18n/react'
import styles from './IntroProgressIndicator.module.css'

interface IntroProgressIndicatorProps {
  /** Counted from 1. */
  currentStep: number
  totalSteps: number
}

/** A bar for each step, filled up to the present one. */
export function IntroProgressIndicator({ currentStep, totalSteps }: IntroProgressIndicatorProps) {
  const sprintf = useSprintf()
  return (
    <div
      role="progressbar"
      aria-label={sprintf('Progress')}
      aria-valuenow={currentStep}
      aria-valuemin={0}
      aria-valuemax={totalSteps}
      className={styles.steps}
    >
      {Array.from({ length: totalSteps }, (_, index) => {
        const state = index + 1 === currentStep ? 'current' : index < currentStep ? 'done' : undefined
        // biome-ignore lint/suspicious/noArrayIndexKey: the bars never change places
        return <span key={index} data-state={state} />
      })}
    </div>
  )
}
