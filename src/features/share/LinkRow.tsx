import type { ReactNode } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './LinkRow.module.css'

interface LinkRowProps {
  picture: ReactNode
  title: string
  text: string
}

/** What a shared link leads to, as other apps show it. */
export const LinkRow = ({ picture, title, text }: LinkRowProps) => (
  <>
    {picture}
    <div className={styles.texts}>
      <p className={CommonStyle.clamped} dir="auto">
        {title}
      </p>
      <p className={CommonStyle.clamped} dir="auto">
        {text}
      </p>
    </div>
  </>
)

export const LogoPicture = () => <img className={styles.logo} src="/assets/images/img_logo.webp" alt="" />
