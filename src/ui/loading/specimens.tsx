/*
 * Shows spinners, placeholders and the two looks of the loading dialog, which open on a click
 * through the `Loading` service.
 */
import { useService } from '#/base/react'
import { Button } from '#/ui/controls'
import styles from '#/ui/controls/specimens.module.css'
import { Loading } from './Loading'
import { Placeholders } from './Placeholders'
import { Spinner } from './Spinner'

export const specimens = {
  Spinner: () => (
    <div className={styles.row}>
      <Spinner />
      <Spinner size={32} />
    </div>
  ),

  'Places of cards that are on their way': () => (
    <>
      <Placeholders layout="strip" />
      <Placeholders count={2} />
    </>
  ),

  'Loading dialogs (leave with the back key)': () => {
    const loading = useService(Loading)
    // The routes both calls return are dropped, so no code here closes the dialogs. Without a text
    // the first shows the slow connection hint instead.
    return (
      <div className={styles.row}>
        <Button onClick={() => loading.showLoading()}>{'showLoading'}</Button>
        <Button onClick={() => loading.showLoadingProgress('Preparing...', { isClosedBySwipe: true })}>
          {'showLoadingProgress'}
        </Button>
      </div>
    )
  },
}
