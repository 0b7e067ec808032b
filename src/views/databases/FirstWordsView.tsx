import { useService, useStore } from '#/base/react'
import { Databases } from '#/data/databases/Databases'
import { useSprintf } from '#/i18n/react'
import { BottomProgressBar } from '#/ui/panel'
import styles from './FirstWordsView.module.css'

/** Whether the words are on their way that the first start has to fetch. */
export const useAreFirstWordsComing = () => useStore(useService(Databases), ({ progress }) => progress !== undefined)

/** How far the words have come that the first start has to fetch; for what waits for them. */
export function FirstWordsView() {
  const sprintf = useSprintf()
  const progress = useStore(useService(Databases), (state) => state.progress) ?? 1
  const state = { progress, message: sprintf('Preparing the dictionary'), showPercent: true, isLoading: false }
  return (
    <div className={styles.view}>
      <BottomProgressBar state={state} backgroundColor="var(--divider)" />
    </div>
  )
}
