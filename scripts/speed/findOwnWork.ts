/** Of a trace, as far as it matters here; times are in microseconds. */
export interface TraceEvent {
  readonly name: string
  readonly pid: number
  readonly tid: number
  readonly ts: number
  /** How long the thread worked on it: waiting, and what else the machine did meanwhile, doesn't count. */
  readonly tdur?: number
}

/**
 * How long the page's own thread worked on each frame, in milliseconds. The rest of a long frame is the drawing of its
 * pixels, which phones leave to their graphics card and this machine does by itself.
 */
export function findOwnWork(events: readonly TraceEvent[]): readonly number[] {
  const page = events.find(({ name }) => name === 'Commit')
  const own = events
    .filter(({ pid, tid }) => pid === page?.pid && tid === page.tid)
    .sort((one, other) => one.ts - other.ts)
  const work = [0]
  let isHandedOver = false
  for (const { name, tdur = 0 } of own) {
    if (name === 'Commit') isHandedOver = true
    if (name !== 'RunTask') continue
    if (isHandedOver) work.push(0)
    isHandedOver = false
    work.push((work.pop() ?? 0) + tdur / 1000)
  }
  return work.slice(1, -1)
}
