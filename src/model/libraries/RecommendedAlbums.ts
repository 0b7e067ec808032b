import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { AlbumProvider } from './AlbumProvider'
import { AlbumRepository } from './AlbumRepository'

interface State {
  /** Known, even if only as none, also after a failure: nobody waits for recommendations. */
  readonly isLoaded: boolean
  readonly ids: readonly string[]
}

/** The public libraries that the server recommends. */
export class RecommendedAlbums extends Store<State> {
  static make = ({ get }: Services) => new RecommendedAlbums(get(AlbumRepository), get(AlbumProvider))

  constructor(
    private readonly repository: Pick<AlbumRepository, 'getRecommendedAlbums'>,
    private readonly albums: Pick<AlbumProvider, 'merge'>,
  ) {
    super({ isLoaded: false, ids: [] })
  }

  /** False when they can't be had: those that were there stay. */
  async refreshData(): Promise<boolean> {
    const answer = await this.repository.getRecommendedAlbums()
    if (answer.ok) this.albums.merge(answer.value.records)
    this.update({ isLoaded: true, ...(answer.ok && { ids: answer.value.records.map(({ id }) => id) }) })
    return answer.ok
  }
}
