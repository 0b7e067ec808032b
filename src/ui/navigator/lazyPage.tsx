import { type ComponentType, useLayoutEffect, useState } from 'react'
import { Spinner } from '#/ui/loading/Spinner'
import styles from './lazyPage.module.css'

interface Code<Properties> {
  readonly load: () => Promise<ComponentType<Properties>>
  page?: ComponentType<Properties>
}

/** A page whose code is loaded when it is first opened: `lazyPage(() => import('./WordPage'), 'WordPage')`. */
export function lazyPage<Name extends string, Properties extends object>(
  load: () => Promise<Record<Name, ComponentType<Properties>>>,
  name: Name,
) {
  const code: Code<Properties> = { load: async () => (await load())[name] }
  return (properties: Properties) => <LazyPage code={code} properties={properties} />
}

/**
 * Opens at once, and is drawn when its code is there. React's own `lazy` would be empty for at least 300 ms, longer than
 * the page takes to slide in.
 */
function LazyPage<Properties extends object>({ code, properties }: { code: Code<Properties>; properties: Properties }) {
  const [Page, setPage] = useState(() => code.page)
  useLayoutEffect(() => {
    const show = async () => {
      try {
        code.page ??= await code.load()
        setPage(() => code.page)
      } catch (error) {
        setPage(() => {
          throw error // as if the page itself were broken
        })
      }
    }
    void show()
  }, [code])
  if (Page) return <Page {...properties} />
  return (
    <div className={styles.waiting}>
      <Spinner size={32} />
    </div>
  )
}
