import { writeFileSync } from 'node:fs'
import type { CDPSession, Page, TestInfo } from '@playwright/test'
import { findOwnWork, type TraceEvent } from './findOwnWork'

export interface Measurement {
  readonly name: string
  readonly value: number
  /** What it may be at most. */
  readonly goal?: number
}

/** How much slower than this machine the phone is. */
const slowness = 4

declare global {
  interface Window {
    speed: {
      /** When something began to sound, and what it is. */
      readonly heard: { readonly at: number; readonly audio: HTMLMediaElement }[]
      /** When the server said something to the open chat. */
      readonly messages: number[]
      frames: number[]
      shown?: Promise<number>
    }
  }
}

/** Runs in the page before the app does. */
function watchPage() {
  const heard: Window['speed']['heard'] = []
  const messages: number[] = []
  window.speed = { heard, messages, frames: [] }
  const { play } = HTMLMediaElement.prototype
  HTMLMediaElement.prototype.play = function () {
    const listen = () => {
      heard.push({ at: performance.now(), audio: this })
      dispatchEvent(new Event('heard'))
    }
    this.addEventListener('playing', listen, { once: true })
    return play.call(this)
  }
  window.WebSocket = class extends WebSocket {
    constructor(...given: ConstructorParameters<typeof WebSocket>) {
      super(...given)
      this.addEventListener('message', () => messages.push(performance.now()))
    }
  }
}

/** Measures in the page itself, so that the way to it and back doesn't count. */
export class Stopwatch {
  #traces = 0

  static async on(page: Page, info: TestInfo) {
    await page.addInitScript(watchPage)
    return new Stopwatch(page, info, await page.context().newCDPSession(page))
  }

  private constructor(
    private readonly page: Page,
    private readonly info: TestInfo,
    private readonly phone: CDPSession,
  ) {}

  note(name: string, value: number, goal?: number) {
    const measurement: Measurement = { name, value, goal }
    this.info.annotations.push({ type: 'measured', description: JSON.stringify(measurement) })
  }

  /** From now on the page's own thread is as slow as that of a cheap phone. */
  slowDown = () => this.phone.send('Emulation.setCPUThrottlingRate', { rate: slowness })
  speedUp = () => this.phone.send('Emulation.setCPUThrottlingRate', { rate: 1 })

  /** The milliseconds from the next tap or key until this selector finds something with this text that has been painted. */
  async untilShown([selector, text]: readonly [string, string], act: () => Promise<unknown>): Promise<number> {
    await this.page.evaluate(
      ([selector, text]) => {
        window.speed.shown = new Promise((done) => {
          const begin = ({ timeStamp }: Event) => {
            const isShown = (found: Element) =>
              !found.closest('[inert]') && found.checkVisibility() && found.textContent?.includes(text)
            const look = () => {
              // After the frame in which it is first there.
              if ([...document.querySelectorAll(selector)].some(isShown))
                setTimeout(() => done(performance.now() - timeStamp))
              else requestAnimationFrame(look)
            }
            requestAnimationFrame(look)
          }
          for (const event of ['click', 'keydown']) addEventListener(event, begin, { capture: true, once: true })
        })
      },
      [selector, text] as const,
    )
    await act()
    return this.page.evaluate(() => window.speed.shown as Promise<number>)
  }

  /** The milliseconds from the moment when the finger is lifted until something begins to sound. */
  async untilHeard(act: () => Promise<unknown>): Promise<number> {
    const heard = this.page.evaluate(
      () =>
        new Promise<number>((done) => {
          const begin = ({ timeStamp }: Event) =>
            addEventListener('heard', () => done(performance.now() - timeStamp), { once: true })
          addEventListener('pointerup', begin, { capture: true, once: true })
        }),
    )
    await act()
    return heard
  }

  /** The gaps between the frames that the page's thread makes while this goes on, in milliseconds. */
  async frames(act: () => Promise<unknown>): Promise<readonly number[]> {
    await this.page.evaluate(() => {
      const frames: number[] = []
      window.speed.frames = frames
      let last = performance.now()
      const next = (now: number) => {
        frames.push(now - last)
        last = now
        if (window.speed.frames === frames) requestAnimationFrame(next)
      }
      requestAnimationFrame(next)
    })
    await act()
    return this.page.evaluate(() => {
      const { frames } = window.speed
      window.speed.frames = []
      return frames.slice(2)
    })
  }

  /** Notes how long something takes, in milliseconds. */
  async noteTime(name: string, goal: number, measure: () => Promise<number>) {
    const time = process.env.TRACE ? (await this.#trace(name, measure)).result : await measure()
    this.note(`${name} (ms)`, time, goal)
  }

  /** Notes the longest frame, how many were too long to look smooth, and how much of it the app can help. */
  async noteFrames(name: string, act: () => Promise<unknown>) {
    const { result: frames, events } = await this.#trace(name, () => this.frames(act))
    this.note(`${name}: longest frame (ms)`, Math.max(...frames), 34)
    this.note(`${name}: frames over 33 ms (%)`, (100 * frames.filter((gap) => gap > 34).length) / frames.length)
    this.note(`${name}: longest work on a frame (ms)`, Math.max(...findOwnWork(events)), 34)
  }

  /**
   * Follows what the browser does meanwhile. With TRACE=1 it tells all, also to a file for the performance panel of its
   * developer tools.
   */
  async #trace<Result>(name: string, act: () => Promise<Result>) {
    const events: TraceEvent[] = []
    const collect = ({ value }: { value: object[] }) => events.push(...(value as TraceEvent[]))
    this.phone.on('Tracing.dataCollected', collect)
    const categories = ['disabled-by-default-devtools.timeline']
    if (process.env.TRACE) categories.push('devtools.timeline')
    if (process.env.TRACE === '1') categories.push('disabled-by-default-v8.cpu_profiler')
    await this.phone.send('Tracing.start', { transferMode: 'ReportEvents', categories: categories.join() })
    const result = await act()
    const isComplete = new Promise((done) => this.phone.once('Tracing.tracingComplete', done))
    await this.phone.send('Tracing.end')
    await isComplete
    this.phone.off('Tracing.dataCollected', collect)
    if (process.env.TRACE)
      writeFileSync(this.info.outputPath(`${name}, ${++this.#traces}.json`), JSON.stringify({ traceEvents: events }))
    return { result, events }
  }
}
