import type { Clock } from '#/base/Clock'
import type { Outcome } from '#/base/Outcome'
import { Store } from '#/base/Store'
import { Questions } from '#/base/timing/Questions'

export interface ListPage {
  readonly ids: readonly string[]
  readonly isHaveNext: boolean
  readonly totalCount: number
  /** Of the last one that the server sent: the next page follows it. */
  readonly lastId: string | undefined
}

export interface PagePlace {
  readonly page: number
  readonly lastListId?: string
  /** The server's choice without it. */
  readonly pageSize?: number
}

interface State<Filter> {
  readonly status: 'loading' | 'ready' | 'failed'
  readonly ids: readonly string[]
  readonly isHaveNext: boolean
  /** How many there are when nobody searches. */
  readonly totalCount: number
  readonly filter: Filter
}

/** A page that has everything. */
export const wholeList = 9999
const mostAttempts = 6
const attemptPauseMs = 1000

/** A list of the server's that a page shows: it comes in parts, in an order, and can be searched. */
export class PagedList<Filter extends { readonly keyword: string }> extends Store<State<Filter>> {
  readonly #questions = new Questions()
  #turn = 0
  #page = 1
  #lastId: string | undefined

  constructor(
    private readonly ask: (filter: Filter, place: PagePlace) => Promise<Outcome<ListPage, unknown>>,
    filter: Filter,
  ) {
    super({ status: 'loading', ids: [], isHaveNext: false, totalCount: 0, filter })
  }

  /** What the phone knows of the list, for a time without a network. */
  protected async recall(_filter: Filter): Promise<readonly string[]> {
    return []
  }

  /** Fetches the first page. False when it can't be had: what was there stays. */
  refresh(place: Pick<PagePlace, 'pageSize'> = {}): Promise<boolean> {
    return this.#begin(this.state.filter, place)
  }

  async #begin(filter: Filter, place: Pick<PagePlace, 'pageSize'> = {}): Promise<boolean> {
    const turn = ++this.#turn
    if (this.state.status === 'failed') this.update({ status: 'loading' })
    const answer = await this.#questions.ask(() => this.ask(filter, { page: 1, ...place }))
    if (turn !== this.#turn) return answer.ok // a newer question is on its way
    if (!answer.ok) {
      const ids = this.state.ids.length > 0 ? this.state.ids : await this.recall(filter)
      if (turn !== this.#turn) return false
      this.update({ status: ids.length > 0 ? 'ready' : 'failed', ids })
      return false
    }
    const { ids, isHaveNext, totalCount, lastId } = answer.value
    this.#turn++ // a further page that was asked for meanwhile belongs to the rows before
    this.#page = 1
    this.#lastId = lastId
    this.update({ status: 'ready', ids, isHaveNext, filter, ...(!filter.keyword && { totalCount }) })
    return true
  }

  /** Adds the next page. False when it can't be had: it is asked for again. */
  async loadMore(): Promise<boolean> {
    const turn = this.#turn
    const place = { page: this.#page + 1, ...(this.#lastId !== undefined && { lastListId: this.#lastId }) }
    const answer = await this.#questions.ask(() => this.ask(this.state.filter, place))
    if (!answer.ok || turn !== this.#turn) return answer.ok
    const { ids, isHaveNext, lastId } = answer.value
    const isFurther = lastId !== undefined && lastId !== this.#lastId // a server may send the same page for ever
    this.#page++
    this.#lastId = lastId ?? this.#lastId
    this.update({ ids: [...new Set([...this.state.ids, ...ids])], isHaveNext: isHaveNext && isFurther })
    return true
  }

  /** Asks until there are so many, for a server that takes its time to add them. */
  async refreshUntil(count: number, clock: Pick<Clock, 'wait'>) {
    for (let attempt = 1; ; attempt++) {
      await this.refresh()
      if (this.state.totalCount >= count || attempt === mostAttempts) return
      await clock.wait(attemptPauseMs)
    }
  }

  /** For what concerns the whole list, such as its order. */
  async loadAll(): Promise<boolean> {
    let isLoaded = !this.state.isHaveNext || (await this.refresh({ pageSize: wholeList }))
    while (isLoaded && this.state.isHaveNext) isLoaded = await this.loadMore() // a server may send fewer than it is asked for
    return isLoaded
  }

  /** Searches, or puts into another order. The rows stay as they are until another order is there. */
  async setFilter(change: Partial<Filter>): Promise<boolean> {
    const filter = { ...this.state.filter, ...change }
    if (Object.entries(change).every(([key, value]) => this.state.filter[key as keyof Filter] === value)) return true
    if (filter.keyword !== this.state.filter.keyword || this.state.ids.length === 0)
      this.update({ filter, status: 'loading', ids: [], isHaveNext: false })
    return this.#begin(filter)
  }

  /** Puts a row elsewhere; the server is told by whoever does it. Until then, no answer knows of it. */
  move(from: number, to: number) {
    this.#turn++
    const moved = this.state.ids[from]
    if (moved) this.update({ ids: this.state.ids.toSpliced(from, 1).toSpliced(to, 0, moved) })
  }

  /** Has the server take over the present order. */
  saveOrder(save: (ids: readonly string[]) => Promise<boolean>): Promise<boolean> {
    return this.#questions.during(save(this.state.ids))
  }

  /** The server didn't want the rows elsewhere. What has been removed since then stays away. */
  putBack(ids: readonly string[]) {
    const left = new Set(this.state.ids)
    this.update({ ids: ids.filter((id) => left.has(id)) })
  }

  /** The server has removed them. */
  remove(ids: readonly string[]) {
    this.#questions.outdate()
    const { totalCount } = this.state
    const left = this.state.ids.filter((id) => !ids.includes(id))
    this.update({ ids: left, totalCount: Math.max(0, totalCount - (this.state.ids.length - left.length)) })
  }
}
