type Awaitable<Value> = Value | Promise<Value>

export interface Repair {
  readonly fileName: string
  /** What is in the damaged file's place: the words that come with the app, or nothing yet. */
  readonly now: 'starter' | 'empty'
}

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
  /** The file of this name that comes with the app, if one does. */
  loadStarter(fileName: string): Awaitable<Blob | undefined>
  /** A damaged file was replaced. */
  repaired(repair: Repair): Awaitable<void>
  /** For the crash reports. */
  reportError(error: unknown, details: ErrorDetails): Awaitable<void>
}
