import { useSprintf } from '#/i18n/react'
import styles from './input.module.css'

/** Below a field that takes so many characters: how many more. */
export function CharactersLeft({ text, limit }: { text: string; limit: number }) {
  const left = limit - text.length
  return (
    <p className={styles.left} data-few={left < 100 || undefined}>
      {useSprintf()('%s characters remaining', left)}
    </p>
  )
}
