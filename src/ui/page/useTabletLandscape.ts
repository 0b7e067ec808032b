/*
 * Tells React components whether the screen matches one media query and renders them again when
 * that changes; all callers share one query object, made on import.
 */
import { useSyncExternalStore } from 'react'

const shape = matchMedia('(min-width: 600px) and (min-height: 600px) and (orientation: landscape)')

function subscribe(listener: () => void) {
  shape.addEventListener('change', listener)
  return () => shape.removeEventListener('change', listener)
}

/** Whether the screen has room for two columns. */
export const useTabletLandscape = (): boolean => useSyncExternalStore(subscribe, () => shape.matches)
