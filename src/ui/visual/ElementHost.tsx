import { useLayoutEffect, useRef } from 'react'

/** Shows an element that lives longer than this view, such as a video that plays on. */
export function ElementHost({ element }: { element: Element | undefined }) {
  const host = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (!element) return
    host.current?.append(element)
    return () => element.remove()
  }, [element])
  return <div ref={host} style={{ display: 'contents' }} />
}
