import type { ComponentProps } from 'react'
import styles from './CollectibleWordHeader.module.css'
import { FavoriteWordButton } from './FavoriteWordButton'
import { WordHeader } from './WordHeader'

interface CollectibleWordHeaderProps extends ComponentProps<typeof WordHeader> {
  onAdded?: () => void
}

/** A word's header with its star. What is collected is the entry's word, whatever form was looked up. */
export const CollectibleWordHeader = ({ onAdded, ...header }: CollectibleWordHeaderProps) => (
  <div className={styles.headline}>
    <WordHeader {...header} />
    <FavoriteWordButton word={header.entry.word} onAdded={onAdded} />
  </div>
)
