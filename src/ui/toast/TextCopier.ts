/*
 * Copies a text through the given clipboard and confirms it with a toast; when the clipboard
 * answers false, no toast appears.
 */
import type { Sprintf } from '#/i18n/AppLocalizations'

/** Puts texts on the clipboard and tells the learner. */
export class TextCopier {
  constructor(
    private readonly clipboard: { copy(text: string): Promise<boolean> },
    private readonly toasts: { showToast(message: string): void },
    private readonly localizations: { readonly state: { readonly sprintf: Sprintf } },
  ) {}

  readonly toCopyText = async (text: string): Promise<void> => {
    // `sprintf` is read after the copying, from the state of that moment.
    if (await this.clipboard.copy(text)) this.toasts.showToast(this.localizations.state.sprintf('Copied to clipboard'))
  }
}
