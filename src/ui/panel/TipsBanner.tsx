import { type CSSProperties, useRef } from 'react'
import { Icon } from '#/ui/icon'
import styles from './TipsBanner.module.css'

interface TipsBannerProps {
  /** Null as soon as the learner has done what the tip is about; the banner then folds away. */
  text: string | null
  padding?: CSSProperties['padding']
}

/** A hint about gestures that nobody finds by looking. */
export function TipsBanner({ text, padding }: TipsBannerProps) {
  // The last tip stays readable while it leaves.
  const last = useRef(text)
  last.current = text ?? last.current
  return (
    <div className={styles.fold} data-open={text !== null || undefined} inert={text === null}>
      <div className={styles.content}>
        {last.current !== null && (
          <div style={{ padding }}>
            <p className={styles.banner}>
              <Icon name="articleKnowledge" size={12} />
              {last.current}
            </p>
          </div>
        )}
      </div>
    </div>
  )
}
