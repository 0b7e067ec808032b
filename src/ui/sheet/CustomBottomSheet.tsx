import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { IconButton, Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './CustomBottomSheet.module.css'
import { Sheet } from './Sheet'

export type CustomBottomSheetOptions = (
  | { title: string; label?: never }
  /** Without a title, what a screen reader says. */
  | { title?: never; label: string }
) & {
  /** A cross at the end of the title. */
  showCloseAction?: boolean
  /** A line between the title and the content. */
  showSplitDivider?: boolean
  /** The height of the content: pixels, or a CSS length such as "65dvh". */
  fixedHeight?: number | string
  backgroundColor?: string
  barrierColor?: string
}

type CustomBottomSheetProps = CustomBottomSheetOptions & { onClose: () => void; children: ReactNode }

/** The frame that the sheets of the app share. */
export function CustomBottomSheet({ title, label, onClose, children, ...options }: CustomBottomSheetProps) {
  const { backgroundColor = 'var(--dialog-background)', barrierColor = 'var(--dialog-barrier)' } = options
  const sprintf = useSprintf()
  return (
    <Sheet label={title ?? label} backgroundColor={backgroundColor} barrierColor={barrierColor} onClose={onClose}>
      <div className={styles.head} data-pull>
        <div className={styles.bar} />
        {title !== undefined && (
          <div className={styles.titleRow}>
            <h2 className={CommonStyle.dialogTitleTextStyle}>{title}</h2>
            {options.showCloseAction && (
              <IconButton label={sprintf('Close')} className={styles.close} onClick={() => onClose()}>
                <Mark shape="close" />
              </IconButton>
            )}
          </div>
        )}
        {options.showSplitDivider && <div className={styles.divider} />}
      </div>
      <div className={styles.content} style={{ blockSize: options.fixedHeight }}>
        {children}
      </div>
    </Sheet>
  )
}
