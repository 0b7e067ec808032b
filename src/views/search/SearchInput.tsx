import {
  type ChangeEvent,
  type CompositionEvent,
  type CSSProperties,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Device } from '#/platform/Device'
import { IconButton, Mark } from '#/ui/controls'
import { AssetIcon } from '#/ui/icon'
import styles from './SearchInput.module.css'

export interface SearchInputHandle {
  /** Lets the learner type over what stands there. */
  selectText(): void
}

interface SearchInputProps {
  ref?: Ref<SearchInputHandle>
  value: string
  onChange: (text: string) => void
  hintText: string
  /** Opens the keyboard, as soon as the field is there or later. */
  takesFocus?: boolean
  /** The search key of the keyboard, which then goes away. */
  onSubmit?: () => void
  /** "headline" is the field that a page is made for. */
  look?: 'bar' | 'headline'
}

/** The field of every search. Syllables on their way to a Chinese word aren't text yet: `onChange` comes after them. */
export function SearchInput({ value, onChange, hintText, takesFocus, onSubmit, look = 'bar', ref }: SearchInputProps) {
  const sprintf = useSprintf()
  const { userAgent } = useService(Device)
  const input = useRef<HTMLInputElement>(null)
  const [composed, setComposed] = useState<string | null>(null)
  const text = composed ?? value

  // Android's keyboards compose the words of any language, letter by letter. Those that write Chinese are known by it, until
  // the field is empty: the next word may be in the other language.
  const isAndroid = userAgent.includes('Android')
  const composesWords = useRef(isAndroid)
  const tell = (text: string) => {
    if (text === '') composesWords.current = isAndroid
    setComposed(null)
    onChange(text)
  }
  const change = ({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
    if ((nativeEvent as InputEvent).isComposing && !composesWords.current) setComposed(target.value)
    else tell(target.value)
  }
  const finish = ({ data, currentTarget }: CompositionEvent<HTMLInputElement>) => {
    composesWords.current = isAndroid && !/\p{sc=Han}|\p{sc=Hiragana}|\p{sc=Katakana}/u.test(data)
    tell(currentTarget.value)
  }

  useImperativeHandle(ref, () => ({
    selectText() {
      input.current?.focus()
      input.current?.select()
    },
  }))

  useLayoutEffect(() => {
    // The page is still sliding in: the browser must not scroll to where the field is now.
    if (takesFocus) input.current?.focus({ preventScroll: true })
  }, [takesFocus])

  return (
    <div className={styles.box} data-look={look}>
      {look === 'bar' && <AssetIcon name="ic_search" size={20} tint="var(--search-hint)" className={styles.icon} />}
      <input
        ref={input}
        type="search"
        className={styles.input}
        style={{ '--length': Math.max(12, text.length) } as CSSProperties} // a shorter text has room for the largest letters
        value={text}
        placeholder={hintText}
        aria-label={hintText}
        dir={text === '' ? undefined : 'auto'} // an empty field follows the language of its hint
        inputMode="search"
        enterKeyHint="search"
        autoCapitalize="off"
        autoComplete="off"
        autoCorrect="off"
        spellCheck={false}
        onChange={change}
        onCompositionEnd={finish}
        onKeyDown={({ key, nativeEvent, currentTarget }) => {
          if (key !== 'Enter' || nativeEvent.isComposing) return
          currentTarget.blur()
          onSubmit?.()
        }}
      />
      {text !== '' && (
        <IconButton
          label={sprintf('Clear')}
          className={styles.clear}
          onClick={() => {
            tell('')
            input.current?.focus()
          }}
        >
          <span className={styles.cross}>
            <Mark shape="close" size={12} />
          </span>
        </IconButton>
      )}
    </div>
  )
}
