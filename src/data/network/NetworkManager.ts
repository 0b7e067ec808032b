/*
 * Compares the network that the device reports with the last one that settled, and restarts
 * connections and checks when they differ. Reports come from the device, from a host that answers
 * again and from the app's return to the foreground; all run through `#changed`, which waits for
 * quiet, and then `#settled`. In the background the device isn't listened to and no change
 * settles. `init` has to come first: it sets the network to compare with and starts the first
 * checks.
 */
import { Clock } from '#/base/Clock'
import { log } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { WebSocketBootstrap } from '#/data/socket/WebSocketBootstrap'
import { type AppState, Device, type NetworkKind } from '#/platform/Device'
import { Hosts } from './Hosts'
import { SmartHostService } from './SmartHostService'
import { YouTubeReachabilityService } from './YouTubeReachabilityService'

/**
 * Every further report starts this wait again, so a short flicker between two networks sets
 * nothing off.
 */
const settleMs = 1000

/**
 * Follows the phone's network. Once a change has settled, all that hangs on the old network starts anew. One that was silent
 * and answers again is as good as a new one.
 */
export class NetworkManager {
  static make = ({ get }: Services) =>
    new NetworkManager(
      get(Device),
      get(Clock),
      get(WebSocketBootstrap),
      get(YouTubeReachabilityService),
      get(SmartHostService),
      get(Hosts),
    )

  /**
   * The last settled network. Undefined until `init`, which also makes it the mark for having
   * started.
   */
  #known: NetworkKind | undefined
  /**
   * Counts settled changes, so that a slow check can tell whether its network is still the current
   * one.
   */
  #changes = 0
  #isSuspended = false
  /**
   * Makes the same kind of network count as a change; stays set in the background until the next
   * one settles.
   */
  #hasReturned = false
  #stopListening: Off | undefined
  /**
   * Defined only while a change is settling, which `#changed` relies on.
   */
  #stopSettling: Off | undefined
  readonly #listeners = new Set<(network: NetworkKind) => void>()

  constructor(
    private readonly device: Pick<Device, 'network' | 'onNetwork'>,
    private readonly clock: Pick<Clock, 'after'>,
    private readonly socket: { reconnectOnNetworkChange(): void },
    private readonly youTube: Pick<
      YouTubeReachabilityService,
      'checkReachability' | 'markPermanentlyDegraded' | 'resetDegradedState'
    >,
    private readonly smartHost: { checkAndUpdate(): Promise<void> },
    private readonly hosts: Pick<Hosts, 'onReturn'>,
  ) {}

  /** Starts it; later calls do nothing. */
  init() {
    if (this.#known) return
    this.#known = this.device.network
    log(`[NetworkManager] 初始化网络基线状态: ${this.#known}`)
    // Stays subscribed in the background, unlike the device: a return there is remembered and
    // acted on when the app is seen again.
    this.hosts.onReturn(() => {
      this.#hasReturned = true
      if (!this.#isSuspended) this.#changed(this.device.network)
    })
    if (!this.#isSuspended) this.#listen()
    log('[NetworkManager] 初始化完成')
    this.#startChecks()
  }

  /** Tells of every settled change, also of the loss of the network. */
  onNetwork(listener: (network: NetworkKind) => void): Off {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  handleAppLifecycleState(state: AppState) {
    const isSuspended = state !== 'resumed'
    if (isSuspended === this.#isSuspended) return
    this.#isSuspended = isSuspended
    if (isSuspended) {
      this.#stopListening?.()
      this.#stopSettling?.()
      // The dropped change isn't lost, since coming back compares the device's network with
      // `#known` anew.
      this.#stopSettling = undefined
      log('[NetworkManager] 应用进入后台，暂停网络监听')
    } else if (this.#known) {
      this.#listen()
      log('[NetworkManager] 应用回到前台，恢复网络监听')
      this.#changed(this.device.network) // nobody told of a change in the background
    }
  }

  #listen() {
    this.#stopListening = this.device.onNetwork((network) => this.#changed(network))
  }

  #changed(network: NetworkKind) {
    // A function, because it is asked again when the timer ends, by when `#known` or
    // `#hasReturned` may differ.
    const isOther = () => network !== this.#known || this.#hasReturned
    // A report of the known network still matters while another is settling: with wifi known,
    // mobile and then wifi within a second must cancel the mobile.
    if (!isOther() && !this.#stopSettling) return
    this.#stopSettling?.()
    this.#stopSettling = this.clock.after(settleMs, () => {
      this.#stopSettling = undefined
      if (isOther()) this.#settled(network)
    })
  }

  #settled(network: NetworkKind) {
    log(`[NetworkManager] 网络状态变化: ${this.#known} → ${network}`)
    this.#known = network
    this.#hasReturned = false
    // Has to come before the new checks start, as they take this count as theirs.
    this.#changes++
    if (network === 'none') log('[NetworkManager] 当前无网络，跳过重置与预检测')
    else this.#resetConnections()
    // A copy, so that a listener added during the round isn't told of this change.
    for (const listener of [...this.#listeners]) listener(network)
  }

  /** The browser itself leaves the HTTP connections of a network that is gone. */
  #resetConnections() {
    this.socket.reconnectOnNetworkChange()
    // Before the new check, so that the verdict on the old network doesn't stand in its way.
    this.youTube.resetDegradedState()
    log('[NetworkManager] 所有网络连接已重置')
    this.#startChecks()
  }

  #startChecks() {
    void this.#checkVideoSite()
    log('[NetworkManager] 启动 SmartHost 预检测...')
    void this.smartHost.checkAndUpdate()
  }

  async #checkVideoSite() {
    log('[NetworkManager] 启动 YouTube 预检测...')
    // Read before the wait: if the network changes from 3 to 4 meanwhile, the result is dropped
    // and the check started by that change decides.
    const changes = this.#changes
    const { isReachable, latencyMs } = await this.youTube.checkReachability()
    if (changes !== this.#changes) return // says nothing of the network since then
    log(`[NetworkManager] YouTube 预检测完成: ${isReachable ? '✅可达' : '❌不可达'}, 延迟: ${latencyMs}ms`)
    // Holds until the next settled change to a network resets it.
    if (!isReachable) this.youTube.markPermanentlyDegraded()
  }
}
