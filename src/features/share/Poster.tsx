import type { ReactNode, Ref } from 'react'
import { useSprintf } from '#/i18n/react'
import { BrandedCode } from './BrandedCode'
import styles from './Poster.module.css'

interface PosterProps {
  ref: Ref<HTMLDivElement>
  /** Where its code leads. */
  link: string
  /** What is shared. Sizes are in em, so that all of it grows with its width and not with the learner's texts. */
  children: ReactNode
}

/** A card to post: whose it is, what is shared, and the code that leads there. */
export function Poster({ ref, link, children }: PosterProps) {
  const sprintf = useSprintf()
  return (
    <div ref={ref} className={styles.poster}>
      <div className={styles.card}>
        <p className={styles.brand} lang="en">
          <img src="/assets/images/img_logo.webp" alt="" />
          {'Tavrino Pro'}
        </p>
        {children}
        <p className={styles.caption}>{sprintf('Scan the QR code to download the app.')}</p>
        <div className={styles.code}>
          <BrandedCode link={link} />
        </div>
      </div>
    </div>
  )
}
