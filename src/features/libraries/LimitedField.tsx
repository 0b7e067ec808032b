import { useState } from 'react'

interface LimitedFieldProps {
  label: string
  hintText: string
  value: string
  onChange: (text: string) => void
  /** In UTF-16 units. */
  limit: number
  /** Tells the learner that the rest is cut off. */
  onBeyond: () => void
  isMultiline?: boolean
}

/** Half a sign would show as a question mark. */
const cut = (text: string, limit: number) => text.slice(0, limit).replace(/[\ud800-\udbff]$/, '')

/** A field that takes no more than its limit. A text that was longer before stays so until it grows. */
export function LimitedField({ label, hintText, value, onChange, limit, onBeyond, isMultiline }: LimitedFieldProps) {
  // The letters on their way to a Chinese word may go beyond the limit. What they end as is cut.
  const [composed, setComposed] = useState<string>()
  const take = (text: string, isComposing: boolean) => {
    if (isComposing) return setComposed(text)
    setComposed(undefined)
    const isBeyond = text.length > limit && text.length > value.length
    if (isBeyond) onBeyond()
    onChange(isBeyond ? cut(text, limit) : text)
  }
  const Element = (isMultiline ? 'textarea' : 'input') as 'textarea'
  return (
    <Element
      dir={value ? 'auto' : undefined}
      aria-label={label}
      aria-required
      placeholder={hintText}
      value={composed ?? value}
      onChange={({ target, nativeEvent }) => take(target.value, (nativeEvent as InputEvent).isComposing)}
      onCompositionEnd={({ currentTarget }) => take(currentTarget.value, false)}
    />
  )
}
