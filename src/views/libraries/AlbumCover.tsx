import { type CSSProperties, useState } from 'react'
import { LineIcon } from '#/ui/icon'
import styles from './AlbumCover.module.css'

export const albumSign = 'M5 4v16M9.5 4v16M13.5 5l5 14.5M3 20h18'

interface AlbumCoverProps {
  url: string | null
  width?: CSSProperties['inlineSize']
  height?: CSSProperties['blockSize']
}

/** The cover of a library in its fixed frame; a sign where there is none, or it can't be had. */
export function AlbumCover({ url, width = 100, height = 70 }: AlbumCoverProps) {
  const [lost, setLost] = useState<string>()
  return (
    <span className={styles.cover} style={{ inlineSize: width, blockSize: height }}>
      <LineIcon path={albumSign} size={32} />
      {url && url !== lost && <img src={url} alt="" loading="lazy" draggable={false} onError={() => setLost(url)} />}
    </span>
  )
}
