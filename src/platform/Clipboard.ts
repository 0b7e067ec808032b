/** The phone's clipboard. */
export abstract class Clipboard {
  /** False when the browser refuses, as it does without a tap before. */
  abstract copy(text: string): Promise<boolean>
}

export class BrowserClipboard extends Clipboard {
  async copy(text: string) {
    try {
      await navigator.clipboard.writeText(text)
      return true
    } catch {
      return false
    }
  }
}
