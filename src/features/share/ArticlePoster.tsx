import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import styles from './ArticlePoster.module.css'

interface ArticlePosterProps {
  title: string
  sentences: readonly ArticleSentence[]
  /** Whoever scans the code needs a password, and so sees less of the text before. */
  isProtected: boolean
}

/** The beginning of an article, which fades where there is more. */
export const ArticlePoster = ({ title, sentences, isProtected }: ArticlePosterProps) => (
  <div className={styles.panel}>
    <h2 dir="auto">{title}</h2>
    {sentences.slice(0, isProtected ? 3 : 4).map(({ sentence, translation }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a text may say the same twice
      <div key={index}>
        <p lang="en" dir="ltr">
          {sentence}
        </p>
        <p dir="auto" className={styles.translation}>
          {translation}
        </p>
      </div>
    ))}
  </div>
)
