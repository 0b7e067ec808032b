import { type ComponentType, useLayoutEffect, useState } from 'react'
import { Spinner } from '#/ui/loading/Spinner'
import styles from './lazyPage.module.css'

interface Code<Properties> {
  readonly load: () => Promise<ComponentType<Properties>>
  page?: ComponentType<Properties>
}

/** The code of a page didn't arrive. */
export class LostPageError extends Error {
  override readonly name = 'LostPageError'

  constructor(cause: unknown) {
    super(String(cause), { cause })
  }
}

/** A page whose code can be had before somebody opens it. */
export interface LazyPage {
  prepare(): Promise<void>
}

/** A page whose code is loaded when it is first opened: `lazyPage(() => import('./WordPage'), 'WordPage')`. */
export function lazyPage<Name extends string, Properties extends object>(
  load: () => Promise<Record<Name, ComponentType<Properties>>>,
  name: Name,
) {
  const code: Code<Properties> = { load: async () => (await load())[name] }
  const prepare = async () => {
    code.page ??= await code.load()
  }
  return Object.assign((properties: Properties) => <PageOfCode code={code} properties={properties} />, { prepare })
}

interface PageOfCodeProps<Properties> {
  readonly code: Code<Properties>
  readonly properties: Properties
}

/**
 * Opens at once, and is drawn when its code is there. React's own `lazy` would be empty for at least 300 ms, longer than
 * the page takes to slide in.
 */
function PageOfCode<Properties extends object>({ code, properties }: PageOfCodeProps<Properties>) {
  const [Page, setPage] = useState(() => code.page)
  useLayoutEffect(() => {
    const show = async () => {
      try {
        code.page ??= await code.load()
        setPage(() => code.page)
      } catch (error) {
        setPage(() => {
          throw new LostPageError(error) // its boundary says so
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
