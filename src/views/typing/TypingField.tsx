import { type FormEvent, type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import { useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { TypingInputHandler } from '#/model/typing/TypingInputHandler'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import styles from './TypingField.module.css'

interface TypingFieldProps {
  run: WordTypingController
  ref?: Ref<HTMLInputElement>
}

/**
 * Takes the keys of an exercise, and shows nothing itself. It holds the text that the learner sees, so that every kind of
 * keyboard has something to go on from and to delete.
 */
export function TypingField({ run, ref }: TypingFieldProps) {
  const sprintf = useSprintf()
  const field = useRef<HTMLInputElement>(null)
  useImperativeHandle(ref, () => field.current as HTMLInputElement)
  const lastValue = useRef('')
  const currentIndex = useStore(run, (state) => state.currentIndex)

  const showText = () => {
    const { displayText } = run.state.input
    if (field.current && field.current.value !== displayText) field.current.value = displayText
    lastValue.current = displayText
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the next word begins anew, whatever the keyboard still holds
  useLayoutEffect(() => void showText(), [run, currentIndex])

  const take = ({ currentTarget: { value }, nativeEvent }: FormEvent<HTMLInputElement>) => {
    const { data, isComposing } = nativeEvent as InputEvent
    // What an input method makes of the letters was not typed.
    const isMade = /[^\p{ASCII}]/u.test(data ?? '')
    const text = isMade ? undefined : type(run.state.input.displayText, lastValue.current, value)
    if (text !== undefined) run.onInputChanged(text)
    // While it composes, an input method would lose its thread.
    if (isComposing) lastValue.current = value
    else showText()
  }

  return (
    <input
      ref={field}
      aria-label={sprintf('typing_input_instruction')}
      className={styles.field}
      autoComplete="off"
      autoCorrect="off"
      autoCapitalize="none"
      spellCheck={false}
      onInput={take}
      onCompositionEnd={showText}
      onSelect={({ currentTarget: field }) => {
        const end = field.value.length
        if (field.selectionStart !== end) field.setSelectionRange(end, end)
      }}
    />
  )
}

/**
 * Does to the shown text what a key did to the field. The two differ while an input method composes. Nothing for more than
 * one character at once: a pasted or proposed word isn't typed.
 */
function type(shown: string, before: string, after: string): string | undefined {
  const letters = TypingInputHandler.extractLetters(after)
  const added = letters.length - TypingInputHandler.extractLetters(before).length
  if (added === 1) return shown + letters.slice(-1)
  if (added < 0) return shown.replace(new RegExp(`([a-z][^a-z]*){1,${-added}}$`, 'i'), '')
  if (added === 0 && after.length < before.length) return shown.slice(0, -1)
  return after.length === before.length + 1 ? shown + after.slice(-1) : undefined
}
