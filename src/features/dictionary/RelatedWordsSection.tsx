import { useSprintf } from '#/i18n/react'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { InteractiveWordText } from '#/ui/wordtext'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import styles from './WordFacts.module.css'

/** Words that mean the same, the opposite, or come to mind. */
export function RelatedWordsSection({ entry }: { entry: DictionaryEntry }) {
  const sprintf = useSprintf()
  const showWordInfoDialog = useWordInfoDialog()
  const groups = [
    { name: sprintf('synonym'), words: entry.relatedWords.s },
    { name: sprintf('antonym'), words: entry.relatedWords.a },
  ]
  const associates = entry.associates.filter(({ s }) => s)
  return (
    <dl className={styles.facts}>
      {groups
        .filter(({ words }) => words.length > 0)
        .map(({ name, words }) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd className={styles.words}>
              {words.map(({ w }, index) => (
                <InteractiveWordText
                  key={w}
                  text={w}
                  showComma={index < words.length - 1}
                  onTap={() => void showWordInfoDialog(w)} // with its hyphens
                />
              ))}
            </dd>
          </div>
        ))}
      {associates.length > 0 && (
        <div>
          <dt>{sprintf('associate')}</dt>
          <dd>
            {associates.map(({ s, t }) => (
              <div key={s} className={styles.associate}>
                <InteractiveWordText text={s ?? ''} onTap={() => void showWordInfoDialog(s ?? '')} />
                <bdi>{t}</bdi>
              </div>
            ))}
          </dd>
        </div>
      )}
    </dl>
  )
}
