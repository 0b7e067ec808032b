import { useService, useStore } from '#/base/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { AlbumRows } from './AlbumRows'

/** All libraries of the learner's list, own ones and favourites. */
export function AlbumContentView() {
  const { ids, albums } = useStore(useService(AlbumProvider), (state) => state)
  return <AlbumRows albums={ids.flatMap((id) => albums.get(id) ?? [])} showMarks />
}
