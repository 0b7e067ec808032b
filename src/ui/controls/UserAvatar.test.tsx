/*
 * Follows one avatar from a picture that loads to an address that has none, and checks that image
 * and outline swap places.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { UserAvatar } from './UserAvatar'

const picture = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='

test('a picture takes the place of the outline once it is there, and leaves it when the next one is missing', async () => {
  const { rerender } = await render(<UserAvatar label="Ann" userAvatarUrl={picture} />)
  const avatar = page.getByRole('img', { name: 'Ann' })
  // The picture loads asynchronously and `hidden` falls only after `onLoad`, so this has to be
  // polled.
  await expect.poll(() => avatar.element().querySelector('img')?.hidden).toBe(false)
  expect(avatar.element().querySelector('span')).toBeNull()

  // The URL remembered as loaded differs from the new one at once, so this very render hides the
  // image, without waiting for the load to fail.
  await rerender(<UserAvatar label="Ann" userAvatarUrl="/no-such-picture.png" />)
  expect(avatar.element().querySelector('img')?.hidden).toBe(true)
  expect(avatar.element().querySelector('span')).not.toBeNull()
})
