import { useEffect, useState } from 'react'
import { logHandle } from '#/base/log'
import { useFileAddress, useService } from '#/base/react'
import { Files } from '#/platform/Files'

/** Under which the page can show the chosen picture; nothing while it is read, or when it is gone. */
export function useCoverAddress(path: string): string | undefined {
  const files = useService(Files)
  const [file, setFile] = useState<Blob>()
  useEffect(() => {
    if (!path) return
    let isWanted = true
    files.read(path).then(
      (found) => isWanted && setFile(found),
      (exception) => logHandle(exception, 'The cover is missing'),
    )
    return () => {
      isWanted = false
      setFile(undefined)
    }
  }, [files, path])
  return useFileAddress(file)
}
