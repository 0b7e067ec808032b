import styles from './AccountAvatar.module.css'

interface AccountAvatarProps {
  url: string | null | undefined
  /** In pixels. */
  size?: number
}

/** The learner's own picture. The app's logo lies below it: it shows while there is none, and while it is on its way. */
export const AccountAvatar = ({ url, size = 60 }: AccountAvatarProps) => (
  <span className={styles.avatar} style={{ inlineSize: size, blockSize: size }}>
    {url && <img key={url} src={url} alt="" draggable={false} />}
  </span>
)
