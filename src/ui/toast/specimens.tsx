/*
 * Buttons that show a toast at the top, center and bottom; a positive offset moves it down, a
 * negative one up.
 */
import { useService } from '#/base/react'
import { Button } from '#/ui/controls'
import styles from '#/ui/controls/specimens.module.css'
import { Toasts } from './Toasts'

export const specimens = {
  Toasts: () => {
    // `showToast` can be taken out of its store because it is an arrow function bound to the
    // instance.
    const { showToast } = useService(Toasts)
    return (
      <div className={styles.row}>
        <Button onClick={() => showToast('Saved')}>{'Center'}</Button>
        <Button onClick={() => showToast('Well done!', { align: 'top', offset: 75 })}>{'Top'}</Button>
        <Button onClick={() => showToast('No more words', { align: 'bottom', offset: -30 })}>{'Bottom'}</Button>
      </div>
    )
  },
}
