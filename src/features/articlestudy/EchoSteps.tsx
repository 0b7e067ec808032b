/*
 * Draws the exercise's steps as a list and, below it, the task of the present one. It keeps no
 * state: the steps and the index come from the caller, and each step's length is handed to the
 * stylesheet as a custom property.
 */
import type { CSSProperties } from 'react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { EchoStep } from './EchoPractice'
import styles from './EchoSteps.module.css'

/**
 * The name in the list comes first, then the task. A step name without both texts fails to
 * compile.
 */
const texts = {
  listen: ['Listen', 'Listen to the audio'],
  echo: ['Echo', 'Recall and understand the content just heard'],
  speak: ['Speak', 'Try to say this sentence'],
  play: ['Play', 'Listen to and compare your voice'],
} as const satisfies Record<EchoStep['name'], readonly [TextKey, TextKey]>

/** The steps side by side, the present one filling up with its time, and what the learner does now. */
export function EchoSteps({ steps, index }: { steps: readonly EchoStep[]; index: number }) {
  const sprintf = useSprintf()
  // Undefined while there are no steps; then the list is empty and no task is shown.
  const current = steps[index]
  return (
    <div className={styles.place}>
      <ol className={styles.steps}>
        {steps.map(({ name, durationMs }, at) => (
          <li
            key={name}
            className={styles.step}
            aria-current={at === index ? 'step' : undefined}
            data-done={at < index || undefined}
            style={{ '--duration': `${durationMs}ms` } as CSSProperties}
          >
            <span className={styles.name}>{sprintf(texts[name][0])}</span>
          </li>
        ))}
      </ol>
      {current && (
        <p className={styles.task} role="status">
          {sprintf(texts[current.name][1])}
        </p>
      )}
    </div>
  )
}
