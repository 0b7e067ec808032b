/** What is to be written: a Blob, or anything that gives its bytes one after the other. */
export interface Content {
  readonly size: number
  stream(): AsyncIterable<Uint8Array>
}

export const contentOf = (data: string | Uint8Array): Content => {
  const bytes = typeof data === 'string' ? Buffer.from(data) : data
  return {
    size: bytes.length,
    async *stream() {
      yield bytes
    },
  }
}

/** Where files lie, each under an id that is used once. A file is there as a whole or not at all. */
export interface FileStore {
  write(id: string, content: Content): Promise<void>
  /** From the first to the last of these bytes. Fails when there is no such file. */
  read(id: string, first: number, last: number): Promise<ReadableStream<Uint8Array>>
  /** Those that aren't there are fine. */
  remove(ids: readonly string[]): Promise<void>
}
