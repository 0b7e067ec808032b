import type { ReactNode } from 'react'
import { Button } from '#/ui/controls'
import { BackIconPanel, BasePage } from '#/ui/page'
import styles from './account.module.css'

interface FormPageProps {
  title: string
  submitText: string
  isBusy: boolean
  onSubmit: () => void
  /** What is asked for, and why. */
  children: ReactNode
  /** Another way, below the button. */
  after?: ReactNode
}

/** A page that asks the learner for one thing. */
export function FormPage({ title, submitText, isBusy, onSubmit, children, after }: FormPageProps) {
  return (
    <BasePage title={title} leading={<BackIconPanel />} isResizedForKeyboard>
      <form
        className={styles.form}
        noValidate // the page says itself what is wrong, in the app's language
        onSubmit={(event) => {
          event.preventDefault()
          if (!isBusy) onSubmit()
        }}
      >
        {children}
        <Button type="submit" isBusy={isBusy}>
          {submitText}
        </Button>
        {after && <div className={styles.after}>{after}</div>}
      </form>
    </BasePage>
  )
}
