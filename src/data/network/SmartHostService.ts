/*
 * Pings the offered domains one after the other and passes the fastest that answered to
 * `refreshSmartHost`, unless it is in use already. `checkAndUpdate` may be called at any time: it
 * returns without measuring while a check runs, during the pause after a failure, and within 30
 * seconds of the last start. Errors in measuring or switching are logged, not passed on.
 */
import type { Clock } from '#/base/Clock'
import { log } from '#/base/log'
import type { DomainTestResult } from './DomainTester'
import type { DomainConfig } from './domains'
import { SmartHost } from './SmartHost'

const pauseMs = 30_000
const longestPauseMs = 300_000

/** Finds out which domain answers fastest from here and has the app use it. */
export class SmartHostService {
  #isChecking = false
  /**
   * Lets the first check through whatever the clock's ticks begin with.
   */
  #startedAt = Number.NEGATIVE_INFINITY
  #pausedUntil = Number.NEGATIVE_INFINITY
  #nextPauseMs = pauseMs

  constructor(
    private readonly domains: readonly Pick<DomainConfig, 'domain' | 'apiPingUrl'>[],
    private readonly tester: { testUrl(url: string): Promise<DomainTestResult> },
    private readonly clock: Pick<Clock, 'ticks'>,
    private readonly currentHost: () => string | undefined,
    private readonly refreshSmartHost: (host: SmartHost) => Promise<void>,
  ) {}

  async checkAndUpdate(): Promise<void> {
    if (this.domains.length === 0) return
    if (this.#isChecking) return log('[SmartHost] 检测已在进行中，跳过')
    if (this.clock.ticks() < this.#pausedUntil) return log('[SmartHost] 退避中，跳过检测')
    if (this.clock.ticks() - this.#startedAt < pauseMs) return log('[SmartHost] 距离上次检测过短，跳过')

    this.#isChecking = true
    this.#startedAt = this.clock.ticks()
    try {
      log('[SmartHost] 开始检测最快域名...')
      const domain = await this.#findFastest()
      if (domain === undefined) {
        log('[SmartHost] 检测失败，无可用域名')
        this.#pause()
        return
      }
      log(`[SmartHost] 检测完成，最快域名: ${domain}`)
      await this.#use(domain)
      // Reached only when the switch worked too: an exception from it counts as a failure and
      // lengthens the pause.
      this.#nextPauseMs = pauseMs
    } catch (exception) {
      log(`[SmartHost] 检测异常: ${exception}`)
      this.#pause()
    } finally {
      this.#isChecking = false
    }
  }

  /** Only a domain that answered can win: one that refuses at once would be the fastest of all. */
  async #findFastest(): Promise<string | undefined> {
    let fastest: { domain: string; time: number } | undefined
    for (const { domain, apiPingUrl } of this.domains) {
      const { isAvailable, responseTime, statusCode, errorMessage } = await this.tester.testUrl(apiPingUrl)
      if (!isAvailable) {
        log(`[SmartHost] ${domain} 测试失败: ${errorMessage ?? statusCode}`)
        continue
      }
      log(`[SmartHost] ${domain} 平均响应: ${Math.round(responseTime)}ms`)
      // With equal times the earlier one in the list stays.
      if (!fastest || responseTime < fastest.time) fastest = { domain, time: responseTime }
    }
    return fastest?.domain
  }

  async #use(domain: string) {
    if (this.currentHost() === domain) return log('[SmartHost] 当前域名已是最快，无需切换')
    log(`[SmartHost] 自动切换到: ${domain}`)
    await this.refreshSmartHost(SmartHost.of(domain))
  }

  #pause() {
    // Failures in a row pause for 30, 60, 120, 240 and then 300 seconds, since 480 is over the
    // limit.
    this.#pausedUntil = this.clock.ticks() + this.#nextPauseMs
    this.#nextPauseMs = Math.min(this.#nextPauseMs * 2, longestPauseMs)
  }
}
