/*
 * Measures how long the host of `siteIcon` takes to answer a small request and keeps the verdict
 * for five minutes. `checkReachability` takes up to three samples and shares one run among its
 * callers; `quickCheck` takes one, and none while the site is marked as degraded, a mark that the
 * full check doesn't look at. Both go through `#sample`, which turns failures into values. After a
 * change of network `resetDegradedState` has to be called: it drops what is known, and the raised
 * `#network` keeps checks still under way from storing their result.
 */
import { Clock } from '#/base/Clock'
import { log } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { settings } from '#/base/settings'
import { Exchange } from '#/data/http/Exchange'
import { Device } from '#/platform/Device'
import { filmHosts } from './filmHosts'

export interface YouTubeReachabilityResult {
  readonly isReachable: boolean
  /** -1 when nothing answered. */
  readonly latencyMs: number
  readonly timestamp: number
  readonly errorMessage?: string
}

/** A site that takes longer counts as unreachable: nobody wants to watch a video from there. */
const sampleLimitMs = 5000
const samples = 3
/**
 * Limits all samples together: when two time out, the first takes 5 seconds and the second gets
 * the 3 that are left, so there is no third.
 */
const samplingLimitMs = 8000
const cacheMs = 300_000
const degradedMs = 600_000

/** Whether videos of YouTube can be played from here, found out without keeping the learner waiting. */
export class YouTubeReachabilityService {
  static make = ({ get }: Services) => {
    const { youTubeIcon } = filmHosts(settings, get(Device).address)
    return new YouTubeReachabilityService(get(Clock), youTubeIcon)
  }

  #cached: YouTubeReachabilityResult | undefined
  /**
   * Set while a full check for the present network runs.
   */
  #pending: Promise<YouTubeReachabilityResult> | undefined
  #degradedSince: number | undefined
  /** Changes with the network: what was measured before says nothing of the new one. */
  #network = 0

  constructor(
    private readonly clock: Pick<Clock, 'now' | 'ticks' | 'after'>,
    private readonly siteIcon: string,
    private readonly send = (url: string, init: RequestInit) => fetch(url, init),
  ) {}

  /** The full check: the best of three samples. Callers that come meanwhile share it. */
  checkReachability(): Promise<YouTubeReachabilityResult> {
    const cached = this.getCachedResult()
    if (cached) {
      log('YouTubeReachabilityService: Returning cached result')
      return Promise.resolve(cached)
    }
    if (this.#pending !== undefined) log('YouTubeReachabilityService: Waiting for pending check')
    // `#check` waits for a sample before it clears this field, so the assignment here comes first
    // and can't leave a finished check behind.
    this.#pending ??= this.#check()
    return this.#pending
  }

  /** A single sample, for a learner who waits. */
  async quickCheck(): Promise<YouTubeReachabilityResult> {
    if (this.isPermanentlyDegraded()) {
      log('[YT-Reach] 降级模式，跳过检测')
      // Not stored: otherwise the cache could go on giving it after the state has ended.
      return this.#unreachable('Permanently degraded')
    }
    const cached = this.getCachedResult()
    if (cached) {
      log(`[YT-Reach] 使用缓存: isReachable=${cached.isReachable}, latency=${cached.latencyMs}ms`)
      return cached
    }
    log(`[YT-Reach] 无缓存，发起检测请求 (URL: ${this.siteIcon}, timeout: 5s)`)
    const network = this.#network
    const sample = await this.#sample(sampleLimitMs)
    if (!sample.ok) {
      log(`[YT-Reach] ❌ 请求失败: ${sample.error}`)
      // A single failure isn't stored, so the next call asks again; the full check does store a
      // failed verdict.
      return this.#unreachable(sample.error)
    }
    const result = this.#reachable(sample.value)
    log(`[YT-Reach] 请求成功! 延迟: ${result.latencyMs}ms, ✅可达`)
    if (network === this.#network) this.#cached = result
    return result
  }

  getCachedResult(): YouTubeReachabilityResult | undefined {
    return this.#cached && this.clock.now() - this.#cached.timestamp <= cacheMs ? this.#cached : undefined
  }

  /** While it holds, nothing is asked. It ends by itself after ten minutes. */
  isPermanentlyDegraded(): boolean {
    if (this.#degradedSince === undefined) return false
    if (this.clock.now() - this.#degradedSince <= degradedMs) return true
    log('[YT-Reach] 降级状态已过期，恢复检测')
    this.#degradedSince = undefined
    return false
  }

  markPermanentlyDegraded() {
    this.#degradedSince = this.clock.now()
    log('[YT-Reach] 标记为降级模式，后续将跳过检测')
  }

  /** For a new network. */
  resetDegradedState() {
    if (this.#degradedSince !== undefined) log('[YT-Reach] 网络状态变化，重置降级状态')
    this.#network++
    this.#degradedSince = undefined
    this.#cached = undefined
    // The old check goes on for those who wait for it, but the next caller starts a new one.
    this.#pending = undefined
  }

  async #check(): Promise<YouTubeReachabilityResult> {
    log('YouTubeReachabilityService: Performing reachability check')
    const network = this.#network
    const end = this.clock.ticks() + samplingLimitMs
    const latencies: number[] = []
    let lastError = 'All samples failed or timed out'
    for (let number = 1; number <= samples; number++) {
      const left = end - this.clock.ticks()
      if (left <= 0) {
        log(`YouTubeReachabilityService: ⚠️ 采样循环整体超时(8s)，使用已收集的 ${latencies.length} 个结果`)
        break
      }
      const sample = await this.#sample(Math.min(left, sampleLimitMs))
      if (sample.ok) latencies.push(sample.value)
      else lastError = sample.error
      log(
        `YouTubeReachabilityService: Sample ${number} ` +
          (sample.ok ? `latency: ${sample.value}ms` : `failed: ${sample.error}`),
      )
    }
    // One answer is enough: 400, a failure and 300 give 300, and the error is dropped.
    const result = latencies.length > 0 ? this.#reachable(Math.min(...latencies)) : this.#unreachable(lastError)
    // After a change of network `#pending` may already hold a newer check, which this one must not
    // clear.
    if (network === this.#network) {
      this.#cached = result
      this.#pending = undefined
    }
    return result
  }

  /** A page may not read the answer of another site, only see that one came. */
  async #sample(limitMs: number): Promise<Outcome<number>> {
    const exchange = new Exchange(this.clock)
    const start = this.clock.ticks()
    const { signal } = exchange
    // `no-cors` lets an answer without permission headers count, and `no-store` keeps a copy in
    // the browser's cache from passing for a reachable site.
    const request = { method: 'HEAD', mode: 'no-cors', cache: 'no-store', credentials: 'omit', signal } as const
    try {
      await exchange.step(limitMs, 'connectionTimeout', this.send(this.siteIcon, request))
      return success(Math.round(this.clock.ticks() - start))
    } catch (exception) {
      // An exception here would end `#check` before it clears `#pending`, and later callers would
      // get the same failure.
      return refusal(String(exception))
    }
  }

  #reachable(latencyMs: number): YouTubeReachabilityResult {
    return { isReachable: true, latencyMs, timestamp: this.clock.now() }
  }

  #unreachable(errorMessage: string): YouTubeReachabilityResult {
    return { isReachable: false, latencyMs: -1, timestamp: this.clock.now(), errorMessage }
  }
}
