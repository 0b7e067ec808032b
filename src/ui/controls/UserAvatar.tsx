import { useState } from 'react'
import { Icon } from '#/ui/icon'
import styles from './UserAvatar.module.css'

interface UserAvatarProps {
  userAvatarUrl?: string | null
  /** In pixels. */
  size?: number
  /** What a screen reader says; without it the picture is hidden from it. */
  label?: string
}

/** A round picture of somebody; a person's outline stands in while there is none. To be tapped, it lies in a button. */
export function UserAvatar({ userAvatarUrl, size = 44, label }: UserAvatarProps) {
  const [loadedUrl, setLoadedUrl] = useState<string | null>(null)
  const isLoaded = Boolean(userAvatarUrl) && loadedUrl === userAvatarUrl
  return (
    <span
      className={styles.avatar}
      style={{ inlineSize: size, blockSize: size }}
      {...(label === undefined ? { 'aria-hidden': true } : { role: 'img', 'aria-label': label })}
    >
      {!isLoaded && <Icon name="iconUser" size={size >= 44 ? size - 22 : size / 2} />}
      {userAvatarUrl && (
        <img
          className={styles.picture}
          src={userAvatarUrl}
          alt=""
          hidden={!isLoaded}
          onLoad={() => setLoadedUrl(userAvatarUrl)}
        />
      )}
    </span>
  )
}
