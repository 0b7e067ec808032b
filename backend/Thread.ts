import { parentPort, Worker } from 'node:worker_threads'
import { type Remote, remote, serve } from '#/platform/remote'
import { Turns } from './Turns'

/** Lets the main thread call these functions. For the script of a `Thread`. */
export const serveThread = (tools: object) =>
  serve(
    {
      postMessage: (message) => parentPort?.postMessage(message),
      addEventListener: (type, listener) => parentPort?.on(type, (data) => listener({ data } as MessageEvent)),
    },
    tools,
  )

/** Functions that would keep others waiting, in a thread of their own. It starts with the first call, and anew after an error. */
export class Thread<Tools extends object> {
  #worker: Worker | undefined
  #tools: Remote<Tools> | undefined
  #isClosed = false
  readonly #turns: Turns

  /**
   * @param script serves the functions by `serveThread`.
   * @param longestWorkMs is what a single call may take: what lasts longer never ends.
   * @param limits.memory is by how many bytes the program may grow meanwhile: a small file may unfold without end.
   * @param limits.atOnce for functions that let others go on between their steps: how many calls share the thread.
   */
  constructor(
    private readonly script: URL,
    private readonly longestWorkMs: number,
    private readonly limits: { readonly memory?: number; readonly atOnce?: number } = {},
  ) {
    const { atOnce = 1 } = limits
    this.#turns = new Turns({ most: atOnce, mostOfOne: Math.ceil(atOnce / 2), mostWaiting: 50 })
  }

  work<Answer>(work: (tools: Remote<Tools>) => Promise<Answer>): Promise<Answer> {
    return this.#turns.take(() => this.#work(work))
  }

  async close() {
    this.#isClosed = true
    await this.#worker?.terminate()
  }

  async #work<Answer>(work: (tools: Remote<Tools>) => Promise<Answer>): Promise<Answer> {
    if (this.#isClosed) throw new Error('The thread is closed')
    this.#tools ??= this.#start()
    const worker = this.#worker
    const [start, memory] = [performance.now(), process.memoryUsage.rss()]
    const look = () => {
      const isTooMuch = process.memoryUsage.rss() - memory > (this.limits.memory ?? Number.POSITIVE_INFINITY)
      if (isTooMuch || performance.now() - start > this.longestWorkMs) void worker?.terminate()
    }
    const timer = setInterval(look, 100)
    try {
      return await work(this.#tools)
    } finally {
      clearInterval(timer)
    }
  }

  #start(): Remote<Tools> {
    const worker = new Worker(new URL('./thread.mjs', import.meta.url), { workerData: { script: this.script.href } })
    worker.unref()
    this.#worker = worker
    const forget = () => {
      if (this.#worker === worker) this.#worker = this.#tools = undefined
    }
    worker.on('error', forget).on('exit', forget)
    return remote<Tools>({
      postMessage: (message) => worker.postMessage(message),
      addEventListener(type, listener) {
        const hear = (event: object) => listener(event as MessageEvent)
        if (type === 'message') worker.on('message', (data) => hear({ data }))
        else worker.on('error', hear).on('exit', () => hear({ message: 'The thread has ended' }))
      },
    })
  }
}
