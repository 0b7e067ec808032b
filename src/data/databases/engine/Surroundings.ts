type Awaitable<Value> = Value | Promise<Value>

export interface ErrorDetails {
  readonly tags: Readonly<Record<string, string>>
  readonly diagnostics: Readonly<Record<string, unknown>>
}

/** What the databases need of the app around them. In a worker they ask the page for it. */
export interface Surroundings {
  readonly preferences: {
    get(key: string): Awaitable<string | undefined>
    set(key: string, value: string): Awaitable<unknown>
    remove(key: string): Awaitable<unknown>
  }
  readonly files: { read(path: string): Awaitable<Blob> }
  hasStarter(fileName: string): Awaitable<boolean>
  /** The file of this name that comes with the app, if one does. */
  loadStarter(fileName: string): Awaitable<Blob | undefined>
  /** The learner's own data were damaged, and nothing could bring them back. */
  lostOwnData(): Awaitable<void>
  /** For the crash reports. */
  reportError(error: unknown, details: ErrorDetails): Awaitable<void>
}
