import { createContext, use, useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { ServiceClass, Services } from './Services'
import type { Off, Store } from './Store'

export const ServicesContext = createContext<Services | null>(null)

export function useServices(): Services {
  const services = use(ServicesContext)
  if (!services) throw new Error('This view needs a ServicesContext around it.')
  return services
}

/** The app's one object of this class. */
export function useService<Service>(key: ServiceClass<Service>): Service {
  return useServices().get(key)
}

/**
 * A value out of a state holder; the view draws again only when that value changes. Pick a stored value: a picker that
 * builds a new array or object each time never comes to rest.
 */
export function useStore<State extends object, Value>(store: Store<State>, pick: (state: State) => Value): Value {
  return useSyncExternalStore(store.subscribe, () => pick(store.state))
}

/** The same for what changes many times a second: draws no more often than the phone can show. */
export function useStoreByFrame<State extends object, Value>(
  store: Store<State>,
  pick: (state: State) => Value,
): Value {
  const subscribe = useCallback(
    (draw: () => void) => {
      let frame = 0
      const off = store.subscribe(() => {
        frame ||= requestAnimationFrame(() => {
          frame = 0
          draw()
        })
      })
      return () => {
        off()
        cancelAnimationFrame(frame)
      }
    },
    [store],
  )
  return useSyncExternalStore(subscribe, () => pick(store.state))
}

/** Always calls the newest version of a function, for listeners that are registered once. */
export function useLatest<Value>(value: Value): { readonly current: Value } {
  const latest = useRef(value)
  latest.current = value
  return latest
}

/**
 * Begins something once the next frame is drawn. After a tap, React runs even the effects of a new page before that, and the
 * learner would wait for them. The answer calls it off, or ends what it has begun.
 */
export function afterDrawing(begin: () => Off | undefined): Off {
  let end: Off | undefined
  let timer: ReturnType<typeof setTimeout>
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(() => {
      end = begin()
    }) // the frame is drawn between the two
  })
  return () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    end?.()
  }
}

/**
 * Follows a value once everything else is drawn: for what is out of sight, while the learner waits for what isn't. Nothing
 * before the first time.
 */
export function useAfterDrawing<Value>(value: Value): Value | undefined {
  const [drawn, setDrawn] = useState<Value>()
  useEffect(() => afterDrawing(() => void setDrawn(value)), [value])
  return drawn
}

/**
 * Whether something that takes a while still goes on, for the control that began it:
 *
 *     const [isSaving, whileSaving] = useBusy()
 *     const isSaved = await whileSaving(repository.save(text))
 */
export function useBusy() {
  const [isBusy, setBusy] = useState(false)
  const whileBusy = useCallback(<Answer>(work: Promise<Answer>): Promise<Answer> => {
    setBusy(true)
    return work.finally(() => setBusy(false))
  }, [])
  return [isBusy, whileBusy] as const
}

/** False once the view has gone, for work that ends later. */
export function useIsMounted(): { readonly current: boolean } {
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])
  return isMounted
}

/** An address under which the page can show a file, for as long as it does. */
export function useFileAddress(file: Blob | null | undefined): string | undefined {
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    if (!file) return
    const own = URL.createObjectURL(file)
    setAddress(own)
    return () => {
      setAddress(undefined)
      URL.revokeObjectURL(own)
    }
  }, [file])
  return address
}
