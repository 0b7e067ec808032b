/**
 * Functions that the app takes from browsers newer than the oldest one that runs it (`app/olderBrowsers.ts`). Workers need
 * them, too: `platform/remote.ts` sees to it.
 */
export function addFunctions() {
  URL.canParse ??= (url, base) => {
    try {
      return Boolean(new URL(url, base))
    } catch {
      return false
    }
  }
  Promise.withResolvers ??= <Value>() => {
    const settle = {} as Omit<PromiseWithResolvers<Value>, 'promise'>
    const promise = new Promise<Value>((resolve, reject) => Object.assign(settle, { resolve, reject }))
    return { promise, ...settle }
  }
  AbortSignal.any ??= (signals) => {
    const any = new AbortController()
    for (const signal of signals) {
      const follow = () => any.abort(signal.reason)
      if (signal.aborted) follow()
      else signal.addEventListener('abort', follow, { signal: any.signal })
    }
    return any.signal
  }
  ReadableStream.prototype[Symbol.asyncIterator] ??= readPieces
}

/** `for await (const piece of stream)`, which Safari doesn't know either. */
async function* readPieces<Piece>(this: ReadableStream<Piece>) {
  const reader = this.getReader()
  try {
    for (;;) {
      const { done, value } = await reader.read()
      if (done) return undefined
      yield value
    }
  } finally {
    await reader.cancel() // nothing is left of one that was read to its end
  }
}
