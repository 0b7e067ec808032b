import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import styles from './ArticlePoster.module.css'

interface ArticlePosterProps {
  title: string
  sentences: readonly ArticleSentence[]
  /** Whoever scans the code needs a password, and so sees less of the text before. */
  isProtected: boolean
}

/** The beginning of an article. */
export function ArticlePoster({ title, sentences, isProtected }: ArticlePosterProps) {
  const count = isProtected ? 3 : 4
  return (
    <div className={styles.panel} data-goes-on={sentences.length > count || undefined}>
      <h2 dir="auto">{title}</h2>
      {sentences.slice(0, count).map(({ sentence, translation }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text may say the same twice
        <div key={index}>
          <p lang="en" dir="ltr">
            {sentence}
          </p>
          {translation.trim() && (
            <p dir="auto" className={styles.translation}>
              {translation}
            </p>
          )}
        </div>
      ))}
    </div>
  )
}
