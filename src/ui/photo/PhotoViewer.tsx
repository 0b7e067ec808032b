/*
 * Opens a popup with a single photo and gives a promise that settles with the popup's result. A
 * source that isn't a web address is first turned into one, and the image's load and error events
 * then decide which message shows. The gestures of usePhotoZoom and the cross end in the same
 * onClose.
 */
import { useState } from 'react'
import { useFileAddress } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { IconButton, Mark } from '#/ui/controls'
import type { Navigator } from '#/ui/navigator'
import { Modal } from '#/ui/page'
import styles from './PhotoViewer.module.css'
import { usePhotoZoom } from './usePhotoZoom'

export interface Photo {
  /** A web address, or a file of the phone. */
  readonly source: string | Blob
  /** What it shows, for screen readers. */
  readonly label: string
}

/** Fills the screen with a photo, until the learner taps it, swipes it away or goes back. */
export const showPhoto = (navigator: Pick<Navigator, 'open'>, photo: Photo): Promise<void> =>
  navigator.open<void>({ kind: 'popup', content: ({ close }) => <PhotoViewer {...photo} onClose={() => close()} /> })
    .result

function PhotoViewer({ source, label, onClose }: Photo & { onClose: () => void }) {
  const sprintf = useSprintf()
  // Hooks must run on each render, so this one is called for a web address too, with undefined. As
  // long as there is no address, no image is rendered and the status stays at loading.
  const fileAddress = useFileAddress(typeof source === 'string' ? undefined : source)
  const address = typeof source === 'string' ? source : fileAddress
  const [status, setStatus] = useState<'loading' | 'shown' | 'failed'>('loading')
  // The ref goes on the image but the handlers on the box around it, so a tap beside the photo
  // closes too, even after a loading error.
  const { photo, bind } = usePhotoZoom(onClose)
  return (
    <Modal label={label} className={styles.viewer}>
      <div {...bind()} className={styles.screen} data-testid="photo">
        {status !== 'shown' && (
          <p className={styles.message} role="status">
            {status === 'loading' ? sprintf('Loading') : sprintf('Loading error')}
          </p>
        )}
        {address && (
          <img
            ref={photo}
            src={address}
            alt={label}
            draggable={false}
            data-status={status}
            onLoad={() => setStatus('shown')}
            onError={() => setStatus('failed')}
          />
        )}
      </div>
      <IconButton label={sprintf('Close')} className={styles.close} onClick={onClose}>
        <Mark shape="close" />
      </IconButton>
    </Modal>
  )
}
