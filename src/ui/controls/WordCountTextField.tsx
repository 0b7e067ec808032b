import { type ChangeEvent, type ComponentProps, type CSSProperties, useId, useState } from 'react'
import { useService } from '#/base/react'
import { cutToWords } from '#/base/text/countWords'
import { useSprintf } from '#/i18n/react'
import { Toasts } from '#/ui/toast'
import styles from './input.module.css'
import { WordCountDisplay } from './WordCountDisplay'

type Field = HTMLInputElement | HTMLTextAreaElement

interface WordCountTextFieldProps
  extends Omit<ComponentProps<'textarea'>, 'value' | 'onChange' | 'placeholder' | 'ref'> {
  value: string
  /** Gets the text with what goes beyond the limit cut off. */
  onChange: (text: string) => void
  /** Stands above the field and says what it is for. */
  label?: string
  /** Stands in the empty field, and names it for screen readers unless `label` or `aria-label` does. */
  hintText?: string
  wordLimit?: number
  /** Without it the field grows with its text. */
  maxLines?: number
  minLines?: number
  showCounter?: boolean
}

/** A filled field that counts its words and takes no more than the limit. */
export function WordCountTextField({
  value,
  onChange,
  label,
  hintText,
  wordLimit,
  maxLines,
  minLines = maxLines ?? 1,
  showCounter = true,
  className = '',
  style,
  ...field
}: WordCountTextFieldProps) {
  const fieldId = useId()
  const counterId = useId()
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  // The letters on their way to a Chinese word may go beyond the limit. What they end as is cut.
  const [composed, setComposed] = useState<string | null>(null)
  const text = composed ?? value

  const take = (element: Field, { isComposing = false, inputType = '' } = {}) => {
    const fitting = wordLimit === undefined ? element.value : cutToWords(element.value, wordLimit)
    if (fitting !== element.value) {
      if (isComposing) return setComposed(element.value)
      if (/Paste|Drop/.test(inputType)) showToast(sprintf('Only the first %s words fit in here.', wordLimit))
      const caret = Math.min(element.selectionStart ?? 0, fitting.length)
      element.value = fitting
      element.setSelectionRange(caret, caret)
    }
    setComposed(null)
    onChange(fitting)
  }

  const Element = (maxLines === 1 ? 'input' : 'textarea') as 'textarea'
  return (
    <div className={className}>
      {label && (
        <label className={styles.label} htmlFor={fieldId}>
          {label}
        </label>
      )}
      <Element
        id={fieldId}
        dir={text === '' ? undefined : 'auto'} // an empty field follows the language of its hint
        aria-label={label ? undefined : hintText}
        aria-describedby={showCounter ? counterId : undefined}
        {...field}
        className={styles.field}
        style={{ '--min-lines': minLines, '--max-lines': maxLines, ...style } as CSSProperties}
        value={text}
        placeholder={hintText}
        onChange={({ target, nativeEvent }: ChangeEvent<Field>) => take(target, nativeEvent as InputEvent)}
        onCompositionEnd={(event) => take(event.currentTarget)}
      />
      {showCounter && <WordCountDisplay id={counterId} text={text} wordLimit={wordLimit} />}
    </div>
  )
}

/** The field for whole articles, which shows its count elsewhere if at all. */
export function RichWordCountTextField(props: WordCountTextFieldProps) {
  return <WordCountTextField minLines={5} showCounter={false} {...props} />
}
