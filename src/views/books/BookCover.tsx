import { useState } from 'react'
import styles from './BookCover.module.css'

interface BookCoverProps {
  name: string | null | undefined
  /** Without a picture, and until it is there, the cover is drawn. */
  coverUrl?: string | null
  /** In pixels, as the height and the radius. */
  width?: number
  height?: number
  radius?: number
}

/** The cover of a word book of the catalogue. */
export function BookCover({ name, coverUrl, width = 77, height = 90, radius = 8 }: BookCoverProps) {
  const [shownUrl, setShownUrl] = useState<string>()
  const [initial] = name?.trim() ?? ''
  const fontSize = Math.min(40, Math.max(16, width / 2.2))
  return (
    <span
      className={styles.cover}
      style={{ inlineSize: width, blockSize: height, borderRadius: radius, fontSize }}
      aria-hidden="true"
    >
      {initial ?? <BookShape />}
      {coverUrl && (
        <img
          src={coverUrl}
          alt=""
          draggable={false}
          data-shown={shownUrl === coverUrl || undefined}
          onLoad={() => setShownUrl(coverUrl)}
        />
      )}
    </span>
  )
}

const BookShape = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d="M6 3h12v18H6a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2zM4 18.5a2 2 0 0 1 2-1.5h12" />
  </svg>
)
