import { glyphs, type IconGlyph, type IconName } from './IconFontRegistry'
import styles from './icons.module.css'

type IconProps = ({ name: IconName; glyph?: never } | { glyph: IconGlyph; name?: never }) & {
  /** Edge length in pixels. */
  size?: number
  /** What a screen reader says; without it the icon is hidden from it. */
  label?: string
  className?: string
}

/** A glyph of the app's icon fonts, in the colour of the text around it. */
export function Icon({ name, glyph, size = 24, label, className }: IconProps) {
  const { family, codePoint } = glyph ?? glyphs[name]
  return (
    <span
      className={className ? `${styles.glyph} ${className}` : styles.glyph}
      style={{ fontFamily: family, fontSize: size }}
      translate="no"
      {...(label === undefined ? { 'aria-hidden': true } : { role: 'img', 'aria-label': label })}
    >
      {String.fromCodePoint(codePoint)}
    </span>
  )
}
