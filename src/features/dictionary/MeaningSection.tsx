import { useSprintf } from '#/i18n/react'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { tenseTypes } from '#/model/words/TenseType'
import { InteractiveWordText } from '#/ui/wordtext'
import { WordDescriptionView } from '#/views/words/WordDescriptionView'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import styles from './WordFacts.module.css'

/** What a word means, and the forms it takes. */
export function MeaningSection({ entry }: { entry: DictionaryEntry }) {
  const sprintf = useSprintf()
  const showWordInfoDialog = useWordInfoDialog()
  const forms = entry.getTenseWords()
  return (
    <>
      <WordDescriptionView text={entry.getDefinition()} />
      {forms.length > 0 && (
        <dl className={styles.facts}>
          <div>
            <dt>{sprintf('tense')}</dt>
            <dd>
              {forms.map(([type, words]) => (
                <div key={type} className={styles.words}>
                  {`${sprintf(tenseTypes[type])}:`}
                  {words.map((word) => (
                    <InteractiveWordText key={word} text={word} onTap={() => void showWordInfoDialog(word)} />
                  ))}
                </div>
              ))}
            </dd>
          </div>
        </dl>
      )}
    </>
  )
}
