import { useEffect, useRef, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { ArticleAlbum } from '#/model/libraries/ArticleAlbum'

/**
 * A library that a page is about. What is known of it shows at once; the page asks for it anew when it opens.
 * `onFound` hears of it once.
 */
export function useAlbum(id: string, onFound: (album: ArticleAlbum) => unknown = () => {}) {
  const provider = useService(AlbumProvider)
  const album = useStore(provider, ({ albums }) => albums.get(id))
  const [failure, setFailure] = useState<'gone' | 'failed'>()
  const isFound = useRef(false)
  const load = async (): Promise<boolean> => {
    setFailure(undefined)
    const answer = await provider.refreshAlbumInfo(id)
    if (!answer.ok) setFailure(answer.error.kind === 'refused' ? 'gone' : 'failed')
    else if (!isFound.current) {
      isFound.current = true
      await onFound(answer.value)
    }
    return answer.ok
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => void load(), [])
  const isGone = failure === 'gone' || (album !== undefined && ArticleAlbum.isDeleted(album))
  return { album: isGone ? undefined : album, status: isGone ? 'gone' : (failure ?? 'loading'), load } as const
}
