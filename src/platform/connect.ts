/** An object that lives in another thread: each of its methods answers with a promise. */
export type Remote<Type> = {
  readonly [Key in keyof Type]: Type[Key] extends (...parameters: infer Parameters) => infer Answer
    ? (...parameters: Parameters) => Promise<Awaited<Answer>>
    : Remote<Type[Key]>
}

/** A worker, what a worker sees of its page, or one end of a MessageChannel. */
export interface Port {
  postMessage(message: unknown, transfer?: Transferable[]): void
  addEventListener(type: 'message' | 'error', listener: (event: MessageEvent) => void): void
}

type Message =
  | { readonly call: number; readonly path: readonly string[]; readonly parameters: readonly unknown[] }
  | { readonly answer: number; readonly value?: unknown; readonly error?: object }

/**
 * Joins two threads: each offers an object and calls the other's methods as if it were its own, nested objects included
 * (`await remote.search.wordTable.searchWord('go')`). An error keeps its name, message and code, not its class.
 */
export function connect<Theirs extends object>(port: Port, ours: object = {}): Remote<Theirs> {
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: unknown) => void }>()
  let calls = 0
  let failure: Error | undefined

  const answer = async (path: readonly string[], parameters: readonly unknown[]) => {
    let owner: unknown
    let value: unknown = ours
    for (const key of path) {
      owner = value
      value = (value as Record<string, unknown>)[key]
    }
    return (value as (...parameters: readonly unknown[]) => unknown).apply(owner, [...parameters])
  }

  port.addEventListener('message', ({ data }: MessageEvent<Message>) => {
    if ('call' in data) {
      answer(data.path, data.parameters)
        .then((value) => port.postMessage({ answer: data.call, value }))
        .catch((error) => port.postMessage({ answer: data.call, error: describe(error) }))
      return
    }
    const call = waiting.get(data.answer)
    waiting.delete(data.answer)
    if (data.error) call?.reject(Object.assign(new Error(), data.error))
    else call?.resolve(data.value)
  })
  // A worker whose script can't be loaded, or that broke down, answers nobody.
  port.addEventListener('error', (event) => {
    failure = new Error((event as unknown as ErrorEvent).message || 'The worker could not be started')
    for (const call of waiting.values()) call.reject(failure)
    waiting.clear()
  })

  const remote = (path: readonly string[]): unknown =>
    new Proxy(() => {}, {
      // A promise that gives this object must not take it for another promise.
      get: (_, key) => (typeof key === 'string' && key !== 'then' ? remote([...path, key]) : undefined),
      apply: (_, _owner, parameters: unknown[]) =>
        new Promise((resolve, reject) => {
          if (failure) return reject(failure)
          const streams = parameters.filter((parameter) => parameter instanceof ReadableStream)
          port.postMessage({ call: ++calls, path, parameters }, streams)
          waiting.set(calls, { resolve, reject })
        }),
    })
  return remote([]) as Remote<Theirs>
}

const describe = (error: unknown) =>
  error instanceof Error || error instanceof DOMException
    ? { name: error.name, message: error.message, stack: error.stack, code: (error as { code?: unknown }).code }
    : { message: String(error) }
