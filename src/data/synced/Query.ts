type Bounds<Value> = { readonly [Bound in 'gt' | 'gte' | 'lt' | 'lte']?: NonNullable<Value> }

/** One value, any of several, or bounds. */
export type Condition<Value> = Value | readonly Value[] | Bounds<Value>

/** Which records are meant, and in which order. They have to meet every condition. */
export interface Query<Fields = Readonly<Record<string, string | number | boolean | null>>> {
  readonly where?: { readonly [Field in keyof Fields]?: Condition<Fields[Field]> }
  /** Without it they come as they were stored. */
  readonly orderBy?: { readonly [Field in keyof Fields]?: 'asc' | 'desc' }
  readonly limit?: number
}

/** What the backend was still writing when it answered the last time. */
const overlapMs = 10 * 60 * 1000

/** For what is new since the latest time that this device knows of; for everything when it knows of none. */
export function newSince(latest: string | null = null): { readonly gt: string } | undefined {
  const time = Date.parse(latest ?? '')
  return time ? { gt: new Date(time - overlapMs).toISOString() } : undefined
}
