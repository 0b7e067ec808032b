/*
 * Offers a way back to the sentence that is heard, shown when the follower says so. The follower's
 * method is an arrow function in a field, so it can be passed on without losing its `this`.
 */
import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { IconButton } from '#/ui/controls'
import { AssetIcon } from '#/ui/icon'
import styles from './SyncToCurrentButton.module.css'
import type { TextFollower } from './TextFollower'

/** Brings the sentence back that is heard. */
export function SyncToCurrentButton({ follower }: { follower: TextFollower }) {
  const sprintf = useSprintf()
  // The hidden button stays in the page, and `inert` keeps it from focus and taps meanwhile.
  const isShown = useStore(follower, (state) => state.isSyncShown)
  return (
    <IconButton
      label={sprintf('Back to the current sentence')}
      className={styles.button}
      data-shown={isShown || undefined}
      inert={!isShown}
      onClick={follower.syncToCurrentSentence}
    >
      <AssetIcon name="ic_study_learning_auto_scroll" size={28} />
    </IconButton>
  )
}
