/** What is handed to another app. */
export interface Shared {
  readonly title: string
  readonly text: string
  readonly file?: File
}

/** The system's sheet of the apps that take a text or a picture. */
export abstract class ShareSheet {
  /** False when there is none, or it doesn't take this. Who closes the sheet again has been served. */
  abstract share(shared: Shared): Promise<boolean>
}

/** Opens only right after a tap, so that what is shared must be ready by then. */
export class BrowserShareSheet extends ShareSheet {
  async share({ title, text, file }: Shared) {
    const data: ShareData = { title, text, ...(file && { files: [file] }) }
    if (!navigator.canShare?.(data)) return false
    try {
      await navigator.share(data)
      return true
    } catch (exception) {
      // Closed again, or open already from the tap before.
      return exception instanceof DOMException && ['AbortError', 'InvalidStateError'].includes(exception.name)
    }
  }
}
