import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { WordCountTextField } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import styles from './TranslationField.module.css'

/** Two letters of two languages. */
const sign =
  'M4 6h9M8.500 4v2M11 6c-.8 3.500-3 6.200-6.500 8M6.500 8.500c1 2.400 2.700 4.200 5 5.300M12.500 20l4-9.500 4 9.500M13.900 17h5.200'

interface TranslatedProps {
  isTranslating: boolean
  /** Has the translation written. */
  onTranslate: () => void
}

interface TranslationHeadingProps extends TranslatedProps {
  children: ReactNode
}

export function TranslationHeading({ isTranslating, onTranslate, children }: TranslationHeadingProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.heading}>
      <h2>{children}</h2>
      <button
        type="button"
        className={`${styles.button} ${CommonStyle.touchTarget}`}
        disabled={isTranslating}
        onClick={onTranslate}
      >
        {isTranslating ? <Spinner size={14} /> : <LineIcon path={sign} size={16} />}
        {sprintf(isTranslating ? 'Translating...' : 'AI Translate')}
      </button>
    </div>
  )
}

interface TranslationFieldProps extends TranslatedProps {
  value: string
  onChange: (translation: string) => void
}

/** The translation of a sentence, which the learner may leave out, write or have written. */
export function TranslationField({ value, onChange, ...translated }: TranslationFieldProps) {
  const sprintf = useSprintf()
  return (
    <section className={styles.translation}>
      <TranslationHeading {...translated}>{sprintf('Translation (optional)')}</TranslationHeading>
      <WordCountTextField
        value={value}
        onChange={onChange}
        hintText={sprintf('Enter translation')}
        minLines={2}
        maxLines={3}
        showCounter={false}
      />
    </section>
  )
}
