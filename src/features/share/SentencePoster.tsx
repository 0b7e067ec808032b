import { useSprintf } from '#/i18n/react'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './SentencePoster.module.css'

interface SentencePosterProps {
  title: string
  sentences: readonly ArticleSentence[]
}

/** Sentences that the learner has chosen. Five of them are written a little smaller. */
export function SentencePoster({ title, sentences }: SentencePosterProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.card} data-full={sentences.length > 4 || undefined}>
      <h2 className={CommonStyle.clamped} dir="auto">
        {title}
      </h2>
      <p className={styles.label}>{sprintf('Selected sentences')}</p>
      {sentences.map(({ sentence, translation }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text may say the same twice
        <div key={index} className={styles.block}>
          <p className={CommonStyle.clamped} lang="en" dir="ltr">
            {sentence.trim()}
          </p>
          {translation.trim() && (
            <p className={CommonStyle.clamped} dir="auto">
              {translation.trim()}
            </p>
          )}
        </div>
      ))}
    </div>
  )
}
