/** The page of the app in a store, where learners rate it. */
export abstract class StoreReview {
  abstract isAvailable(): boolean
  abstract openStoreListing(): void
}

/** A browser has no question of its own to ask, so the page opens in the store. */
export class BrowserStoreReview extends StoreReview {
  constructor(
    private readonly url: string,
    private readonly device: { open(address: string): Promise<boolean> },
  ) {
    super()
  }

  isAvailable() {
    return this.url !== ''
  }

  openStoreListing() {
    void this.device.open(this.url)
  }
}
