import type { MouseEvent, ReactNode } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './BasePage.module.css'

interface BasePageProps {
  /** A text takes the style of titles, a larger one where nothing stands before it; a view stands as it is. */
  title?: ReactNode
  /** Before the title: `<BackIconPanel />`, `<CloseIconPanel />`. */
  leading?: ReactNode
  /** After the title, usually `IconButton`s. */
  actions?: ReactNode
  isTitleCentred?: boolean
  hasAppBar?: boolean
  /** Any CSS colour. */
  backgroundColor?: string
  /** Puts the picture of the classic theme behind the page; which side of the screen it favours. Others ignore it. */
  decoration?: 'right' | 'left'
  /** Keeps the whole page above the on-screen keyboard, which otherwise lies over its lower part. */
  isResizedForKeyboard?: boolean
  /** In the lower corner, over the body. */
  floatingButton?: ReactNode
  /** Stays below the body, clear of the system's own bar. */
  bottomBar?: ReactNode
  /** The body. It scrolls when it is higher than its place. */
  children?: ReactNode
}

/** The frame that all pages share. */
export function BasePage(page: BasePageProps) {
  const { hasAppBar = true, title } = page
  const titleStyle = page.leading ? CommonStyle.appBarTitleTextStyle : CommonStyle.homeAppBarTitleTextStyle
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the focus where it is
    <div
      className={page.isResizedForKeyboard ? `${styles.page} ${styles.resizing}` : styles.page}
      style={{ backgroundColor: page.backgroundColor }}
      data-decoration={page.decoration}
      onMouseDown={keepKeyboard}
    >
      {hasAppBar && (
        <header className={page.isTitleCentred ? `${styles.appBar} ${styles.centred}` : styles.appBar}>
          <div className={styles.leading}>{page.leading}</div>
          <div className={styles.title}>
            {typeof title === 'string' ? <h1 className={`${titleStyle} ${CommonStyle.clamped}`}>{title}</h1> : title}
          </div>
          <div className={styles.actions}>{page.actions}</div>
        </header>
      )}
      <main className={`${styles.body} ${CommonStyle.softEdges}`}>{page.children}</main>
      {page.floatingButton && <div className={styles.floating}>{page.floatingButton}</div>}
      {page.bottomBar && <footer className={styles.bottomBar}>{page.bottomBar}</footer>}
    </div>
  )
}

/**
 * A tapped button would take the focus from the text field, and the on-screen keyboard would go and come again. A tap on
 * the empty page may have it.
 */
function keepKeyboard(event: MouseEvent) {
  const isTyping = document.activeElement?.matches(
    'textarea, [contenteditable], input:not([type="checkbox"], [type="radio"], [type="range"])',
  )
  if (isTyping && event.target instanceof Element && event.target.closest('button, a')) event.preventDefault()
}
