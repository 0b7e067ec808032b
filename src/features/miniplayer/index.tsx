import { type ComponentType, useEffect, useState } from 'react'
import { logHandle } from '#/base/log'
import { useAfterDrawing } from '#/base/react'

/** What plays on above all pages. Its code comes once the first page is drawn. */
export function MiniPlayerPlace() {
  const isDrawn = useAfterDrawing(true)
  const [Layer, setLayer] = useState<ComponentType>()
  useEffect(() => {
    if (!isDrawn) return
    import('./PlayerLayer').then(
      ({ PlayerLayer }) => setLayer(() => PlayerLayer),
      (exception) => logHandle(exception, 'The small player is missing in this run'), // the script couldn't be loaded
    )
  }, [isDrawn])
  return Layer && <Layer />
}
