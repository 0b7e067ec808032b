/*
 * Offers a button that opens a sample photo through the navigator service, to try the viewer's
 * gestures by hand.
 */
import { useService } from '#/base/react'
import { Button } from '#/ui/controls'
import { Navigator } from '#/ui/navigator'
import { showPhoto } from './PhotoViewer'

export const specimens = {
  PhotoViewer: () => {
    const navigator = useService(Navigator)
    const photo = { source: '/icons/icon-512.png', label: 'The logo' }
    return <Button onClick={() => void showPhoto(navigator, photo)}>{'Open'}</Button>
  },
}
