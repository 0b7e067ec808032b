import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import styles from './print.module.css'

/**
 * Opens the system's print dialog for a view that only paper shows, and ends with it.
 *
 * @param name of the file when the learner saves it as PDF.
 */
export async function print(view: ReactNode, name: string): Promise<void> {
  const sheet = document.createElement('div')
  sheet.className = styles.sheet ?? ''
  document.body.append(sheet)
  const root = createRoot(sheet)
  flushSync(() => root.render(view))
  const { title } = document
  document.title = name
  const done = new Promise((resolve) => window.addEventListener('afterprint', resolve, { once: true }))
  try {
    window.print()
    await done
  } finally {
    document.title = title
    root.unmount()
    sheet.remove()
  }
}
