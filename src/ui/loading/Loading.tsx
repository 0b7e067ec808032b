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

  /** Closes it as soon as the work has ended, and gives its answer. */
  during<Answer>(work: Promise<Answer>, text?: string, options?: LoadingOptions): Promise<Answer> {
    const dialog = this.showLoading(text, options)
    return work.finally(() => dialog.close())
  }

  /** The same as `showLoading` in a larger look. */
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
