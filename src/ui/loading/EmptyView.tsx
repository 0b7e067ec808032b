import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './EmptyView.module.css'

interface EmptyViewProps {
  /** "No Record" without it. Null where something stands above: then only what leads on is shown. */
  text?: string | null
  /** A second line: what the learner can do about it. */
  hint?: string
  /** After a search the picture says so. */
  isSearch?: boolean
  /** Usually a button. */
  children?: ReactNode
}

/** What a list shows that holds nothing. */
export function EmptyView({ text, hint, isSearch = false, children }: EmptyViewProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.view}>
      {text !== null && (
        <>
          <img
            className={styles.picture}
            src={isSearch ? '/assets/images/img_no_data_search.webp' : '/assets/images/img_no_data.webp'}
            alt=""
            draggable={false}
          />
          <p className={hint ? styles.title : CommonStyle.messageTextStyle}>{text ?? sprintf('No Record')}</p>
        </>
      )}
      {hint && <p className={CommonStyle.messageTextStyle}>{hint}</p>}
      {children}
    </div>
  )
}
