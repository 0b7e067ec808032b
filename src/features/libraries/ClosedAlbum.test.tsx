import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Store } from '#/base/Store'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { renderStack } from '#/ui/testing/renderStack'
import { ClosedAlbum } from './ClosedAlbum'

/** A server that answers only when the test says so. */
class SlowAlbums extends Store<object> {
  readonly answer = Promise.withResolvers<boolean>()
  readonly unCollectAlbum = () => this.answer.promise
}

test('whoever goes back before the server has let a library go stays on the page below', async () => {
  const albums = new SlowAlbums({ ids: ['a'], albums: new Map([['a', { id: 'a' }]]) })
  const { services, navigator } = await renderStack('The first page')
  services.add(AlbumProvider, () => albums as unknown as AlbumProvider)
  navigator.open({ content: 'The libraries' })
  const closed = navigator.open({ content: <ClosedAlbum id="a" /> })
  await page.getByRole('button', { name: 'UnFavorite' }).click()
  navigator.pop()
  albums.answer.resolve(true)
  await closed.result
  await albums.answer.promise
  await expect.element(page.getByText('The libraries')).toBeVisible()
  expect(navigator.stack).toHaveLength(2)
})
