import { useEffect, useRef } from 'react'
import { useLatest, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ArticleTips } from '#/model/articleplayer/ArticleTips'
import { Dialogs } from '#/ui/dialog'
import { LineIcon } from '#/ui/icon'
import { useIsOnTop } from '#/ui/navigator'

const swipeSign = 'M4 8h16M16 4l4 4-4 4M20 16H4M8 12l-4 4 4 4'

/** Explains once a visit how to go back and forth, until the learner doesn't want to be told again. */
export function useSwipeTip(isReady: boolean) {
  const sprintf = useLatest(useSprintf())
  const dialogs = useService(Dialogs)
  const tips = useService(ArticleTips)
  const isOnTop = useLatest(useIsOnTop())
  const isTold = useRef(false)

  useEffect(() => {
    if (!isReady || isTold.current || tips.state.isSwipeKnown || !isOnTop.current()) return
    isTold.current = true
    const tip = {
      title: sprintf.current('Operation Tip'),
      message: sprintf.current(
        'Swipe left or right anywhere on the article page to rewind or fast-forward playback. Vertical swipes still scroll the article.',
      ),
      icon: <LineIcon path={swipeSign} size={34} />,
    }
    void dialogs
      .showOperationTipDialog(tip)
      .then((action) => action === 'neverShow' && tips.change({ isSwipeKnown: true }))
  }, [isReady, tips, dialogs, isOnTop, sprintf])
}
