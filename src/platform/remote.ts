import { addFunctions } from '#/base/olderBrowsers'

/** An object that lives elsewhere, as in a worker: each of its methods answers with a promise. */
export type Remote<Type> = {
  readonly [Key in keyof Type]: Type[Key] extends (...parameters: infer Parameters) => infer Answer
    ? (...parameters: Parameters) => Promise<Awaited<Answer>>
    : Remote<Type[Key]>
}

/** A worker, or what a worker sees of its page. */
export interface Port {
  postMessage(message: unknown): void
  addEventListener(type: 'message' | 'error', listener: (event: MessageEvent) => void): void
}

type Message =
  | { readonly call: number; readonly path: readonly string[]; readonly parameters: readonly unknown[] }
  | { readonly answer: number; readonly value?: unknown; readonly error?: object }

type Call = (path: readonly string[], parameters: readonly unknown[]) => Promise<unknown>

/** Lets the other side of a port call the object's methods, and those of the objects that it holds. */
export function serve(port: Port, object: object | Promise<object>) {
  addFunctions() // a worker has none of what its page has learnt
  port.addEventListener('message', ({ data }: MessageEvent<Message>) => {
    if (!('call' in data)) return
    callMethod(object, data.path, data.parameters)
      .then((value) => port.postMessage({ answer: data.call, value }))
      .catch((error) => port.postMessage({ answer: data.call, error: describe(error) }))
  })
}

/**
 * The object that the other side of a port serves: `await words.wordTable.searchWord('go')`. An error that comes back
 * keeps its name, message and code, not its class.
 */
export function remote<Type extends object>(port: Port): Remote<Type> {
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: unknown) => void }>()
  let calls = 0
  let failure: Error | undefined

  port.addEventListener('message', ({ data }: MessageEvent<Message>) => {
    if (!('answer' in data)) return
    const call = waiting.get(data.answer)
    waiting.delete(data.answer)
    if (data.error) call?.reject(Object.assign(new Error(), data.error))
    else call?.resolve(data.value)
  })
  // A worker whose script can't be loaded answers nobody.
  port.addEventListener('error', (event) => {
    failure = new Error((event as unknown as ErrorEvent).message || 'The worker could not be started')
    for (const call of waiting.values()) call.reject(failure)
    waiting.clear()
  })

  return remoteObject(
    (path, parameters) =>
      new Promise((resolve, reject) => {
        if (failure) return reject(failure)
        port.postMessage({ call: ++calls, path, parameters })
        waiting.set(calls, { resolve, reject })
      }),
  )
}

/** Stands for an object that is still to come. It is asked for at each call, so it may also be replaced. */
export const later = <Type extends object>(get: () => Remote<Type> | Promise<Remote<Type>>): Remote<Type> =>
  remoteObject((path, parameters) => callMethod(get(), path, parameters))

const remoteObject = <Type extends object>(call: Call, path: readonly string[] = []): Remote<Type> =>
  new Proxy(() => {}, {
    // A promise that gives this object must not take it for another promise.
    get: (_, key) => (typeof key === 'string' && key !== 'then' ? remoteObject(call, [...path, key]) : undefined),
    apply: (_, _owner, parameters) => call(path, parameters),
  }) as unknown as Remote<Type>

async function callMethod(object: object | Promise<object>, path: readonly string[], parameters: readonly unknown[]) {
  let owner: unknown
  let value: unknown = object instanceof Promise ? await object : object // what needn't wait is asked at once
  for (const key of path) {
    owner = value
    value = (value as Record<string, unknown>)[key]
  }
  return Reflect.apply(value as () => unknown, owner, parameters)
}

const describe = (error: unknown) =>
  error instanceof Error || error instanceof DOMException
    ? { name: error.name, message: error.message, stack: error.stack, code: (error as { code?: unknown }).code }
    : { message: String(error) }
