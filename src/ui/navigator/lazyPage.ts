import { type ComponentType, lazy } from 'react'

/** A page whose code is loaded when it is first opened: `lazyPage(() => import('./WordPage'), 'WordPage')`. */
export function lazyPage<Name extends string, Properties>(
  load: () => Promise<Record<Name, ComponentType<Properties>>>,
  name: Name,
) {
  return lazy(async () => ({ default: (await load())[name] }))
}
