import type { ReactNode } from 'react'
import type { Services } from '#/base/Services'
import { Navigator, type OpenRoute } from '#/ui/navigator'
import { Sheet } from '#/ui/sheet'
import styles from './Dialogs.module.css'
import { type Notice, NoticeDialog } from './NoticeDialog'
import { type OperationTip, type OperationTipAction, OperationTipDialog } from './OperationTipDialog'
import { type LoadingDialogTextNotifier, TextLoadingDialog } from './TextLoadingDialog'

/** Opens dialogs over the page. Their answers arrive once they have closed, so that the next page can open at once. */
export class Dialogs {
  static make = ({ get }: Services) => new Dialogs(get(Navigator))

  constructor(private readonly navigator: Pick<Navigator, 'open'>) {}

  /**
   * Tells or asks something. True only for the positive button:
   *
   *     const isConfirmed = await dialogs.showNoticeDialog({
   *       message: sprintf('Are you sure you want to clear all records?'),
   *       positiveText: sprintf('CLEAR'),
   *       negativeText: sprintf('CANCEL'),
   *       isDestructive: true,
   *     })
   *     if (isConfirmed) await history.clear()
   */
  async showNoticeDialog(notice: Notice): Promise<boolean> {
    const dialog = this.navigator.open<boolean>({
      kind: 'popup',
      content: ({ close }) => <NoticeDialog {...notice} onAnswer={close} />,
    })
    return (await dialog.result) === true
  }

  /** Explains a gesture. Nothing comes back when the learner left with the back key, and the tip may then come again. */
  showOperationTipDialog(tip: OperationTip): Promise<OperationTipAction | undefined> {
    return this.navigator.open<OperationTipAction>({
      kind: 'popup',
      content: ({ close }) => <OperationTipDialog {...tip} onAction={close} />,
    }).result
  }

  /** Blocks the screen while something runs that reports its progress in words. The answer closes this very dialog. */
  showLoading(notifier?: LoadingDialogTextNotifier): OpenRoute<void> {
    return this.navigator.open<void>({ kind: 'popup', content: <TextLoadingDialog notifier={notifier} /> })
  }

  /** A white sheet for a small form, which moves up with the keyboard. */
  showAutoAdapterBottomDialog<Result = void>(
    /** What a screen reader says. */
    label: string,
    content: (dialog: OpenRoute<Result>) => ReactNode,
  ): Promise<Result | undefined> {
    return this.navigator.open<Result>({
      kind: 'popup',
      content: (dialog) => (
        <Sheet
          label={label}
          backgroundColor="var(--surface)"
          barrierColor="var(--dialog-barrier)"
          onClose={dialog.close}
          className={styles.adaptive}
        >
          {content(dialog)}
        </Sheet>
      ),
    }).result
  }
}
