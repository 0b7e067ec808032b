import { isValidElement, type ReactNode } from 'react'
import { safeUtf8Decode } from '#/base/encoding'
import type { LazyPage } from './lazyPage'

/** What a route name carries behind its "?". */
export class RouteParameters {
  constructor(private readonly query: URLSearchParams) {}

  get(key: string): string | undefined {
    return this.query.get(key) ?? undefined
  }

  /** For free text: callers write it with `utf8Encode`, but a plain value is read too. */
  getText(key: string): string | undefined {
    const value = this.get(key)
    return value === undefined ? undefined : safeUtf8Decode(value)
  }
}

/** Makes the page of a route. The argument is whatever the opener handed over: check its type. */
export type RouteBuilder = (parameters: RouteParameters, argument: unknown) => ReactNode

export type Routes = Readonly<Record<string, RouteBuilder>>

/** Finds the page that a route name such as "/word?word=apple" stands for. */
export class RouteTable {
  readonly #builders = new Map<string, RouteBuilder>()

  constructor(
    routes: Routes,
    private readonly notFound: RouteBuilder,
  ) {
    for (const [name, build] of Object.entries(routes)) this.#builders.set(split(name).path, build)
  }

  readonly has = (name: string): boolean => this.#builders.has(split(name).path)

  readonly build = (name: string, argument?: unknown): ReactNode => {
    const { path, query } = split(name)
    const build = this.#builders.get(path === '' ? 'home' : path) ?? this.notFound
    return build(new RouteParameters(new URLSearchParams(query)), argument)
  }

  /** Loads the code of a page, so that it is drawn at once when somebody opens it. */
  async prepare(name: string): Promise<void> {
    const page = this.build(name)
    if (isValidElement(page)) await (page.type as unknown as Partial<LazyPage>).prepare?.()
  }
}

/** Splits at "/" first and decodes after it, so that an encoded "/" belongs to its segment. */
function split(name: string): { path: string; query: string } {
  let query = ''
  const segments = name
    .replace(/^\//, '')
    .split('/')
    .map((segment) => {
      const mark = segment.indexOf('?')
      if (mark < 0) return decode(segment)
      query = segment.slice(mark + 1)
      return decode(segment.slice(0, mark))
    })
  return { path: segments.map(encodeURIComponent).join('/'), query }
}

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}
