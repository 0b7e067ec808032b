import type { Services } from '#/base/Services'
import { Navigator, type OpenRoute } from '#/ui/navigator'
import { LoadingDialog } from './LoadingDialog'

interface LoadingOptions {
  /** Lets the learner put the dialog away with a swipe from left to right; the work goes on. */
  isClosedBySwipe?: boolean
}

/**
 * Blocks the screen while something runs. Each call gives the way to close this very dialog, which does no harm when the
 * learner has closed it with the back key meanwhile:
 *
 *     const dialog = loading.showLoadingProgress(sprintf('Syncing learning data...'))
 *     const answer = await session.sync()
 *     dialog.close()
 */
export class Loading {
  static make = ({ get }: Services) => new Loading(get(Navigator))

  constructor(private readonly navigator: Pick<Navigator, 'open'>) {}

  showLoading(text?: string, options?: LoadingOptions): OpenRoute<void> {
    return this.#open('spinner', text, options)
  }

  /** The same in a larger look. */
  showLoadingProgress(text?: string, options?: LoadingOptions): OpenRoute<void> {
    return this.#open('ring', text, options)
  }

  #open(look: 'spinner' | 'ring', text?: string, { isClosedBySwipe = false }: LoadingOptions = {}) {
    return this.navigator.open<void>({
      kind: 'popup',
      content: (route) => (
        <LoadingDialog look={look} onSwipe={isClosedBySwipe ? route.close : undefined}>
          {text}
        </LoadingDialog>
      ),
    })
  }
}
