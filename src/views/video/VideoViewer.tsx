import { useEffect, useState } from 'react'
import { useLatest, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { VideoFiles } from '#/model/video/VideoFiles'
import type { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { VideoPlayerUI } from './VideoPlayerUI'
import styles from './VideoViewer.module.css'

export interface Video {
  /** A web address, or the path of a file of the app. */
  readonly videoPath: string
  readonly fileMimeType: string
}

/** Fills the screen with a film until the learner goes back. */
export const showVideo = (navigator: Pick<Navigator, 'open'>, video: Video): Promise<void> =>
  navigator.open<void>({
    transition: 'fade',
    content: ({ close }) => <VideoViewer {...video} onBack={() => close()} />,
  }).result

function VideoViewer({ videoPath, fileMimeType, onBack }: Video & { onBack: () => void }) {
  const sprintf = useLatest(useSprintf())
  const videos = useService(VideoFiles)
  const { showToast } = useService(Toasts)
  const [source, setSource] = useState<string | Blob>()
  useEffect(() => {
    let isOpen = true
    void videos.find(videoPath, fileMimeType).then((found) => {
      if (!isOpen) return
      if (found === videoPath) showToast(sprintf.current('Failed to download file'))
      setSource(found ?? new Blob()) // of an empty film the player says that it can't be loaded
    })
    return () => {
      isOpen = false
    }
  }, [videos, videoPath, fileMimeType, showToast, sprintf])
  return (
    <main className={styles.viewer}>
      <VideoPlayerUI source={source} onBack={onBack} />
    </main>
  )
}
