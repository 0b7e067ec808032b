import type { Clock } from '#/base/Clock'
import type { Off } from '#/base/Store'
import type { Host } from '#/data/network/Host'
import type { HttpTransportFailureKind } from './ResultData'

/**
 * One request on its way: breaks it off when a step takes too long or nobody answers at all, and knows afterwards what went
 * wrong.
 */
export class Exchange {
  readonly signal: AbortSignal
  readonly #abort = new AbortController()
  #failureKind: HttpTransportFailureKind | undefined
  #stopWaiting: Off = () => {}

  constructor(
    private readonly clock: Pick<Clock, 'after'>,
    private readonly cancelled?: AbortSignal,
    /** Left out by those who measure it. */
    private readonly host?: Pick<Host, 'await' | 'heard'>,
  ) {
    this.signal = cancelled ? AbortSignal.any([this.#abort.signal, cancelled]) : this.#abort.signal
  }

  /** "unknown" as long as the network did its part. */
  get failureKind(): HttpTransportFailureKind {
    return this.#failureKind ?? 'unknown'
  }

  /** Sets the limit of the current step anew. */
  allow(limitMs: number, timeout: HttpTransportFailureKind) {
    this.#stopWaiting()
    this.#stopWaiting = this.clock.after(limitMs, () => this.#breakOff(timeout))
  }

  async step<Value>(limitMs: number, timeout: HttpTransportFailureKind, work: Promise<Value>): Promise<Value> {
    this.allow(limitMs, timeout)
    const stopAwaiting = this.host?.await(() => this.#breakOff(timeout))
    try {
      const value = await work
      this.host?.heard()
      return value
    } catch (exception) {
      this.#failureKind ??= this.cancelled?.aborted ? 'cancel' : 'connectionError'
      throw exception
    } finally {
      stopAwaiting?.()
      this.#stopWaiting()
    }
  }

  /** The same answer, each piece of its body being a step. A reader that takes its time breaks nothing off. */
  watch(response: Response, limitMs: number): Response {
    // Chromium gives even an answer without content a body, but lets nobody make such an answer.
    if (!response.body || response.status === 204) return response
    const reader = response.body.getReader()
    const body = new ReadableStream<Uint8Array<ArrayBuffer>>(
      {
        pull: async (controller) => {
          const { done, value } = await this.step(limitMs, 'receiveTimeout', reader.read())
          if (done) controller.close()
          else controller.enqueue(value)
        },
        cancel: (reason) => reader.cancel(reason),
      },
      { highWaterMark: 0 },
    )
    const { status, statusText, headers } = response
    return new Response(body, { status, statusText, headers })
  }

  #breakOff(timeout: HttpTransportFailureKind) {
    this.#failureKind = timeout
    this.#abort.abort(new DOMException(timeout, 'TimeoutError'))
  }
}
