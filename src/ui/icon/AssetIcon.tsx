import type { CSSProperties } from 'react'
import type { AssetIconName } from './assetIconNames'
import styles from './icons.module.css'

interface AssetIconProps {
  name: AssetIconName
  /** Edge length in pixels. */
  size?: number
  /** A CSS colour that replaces the picture's own colours. */
  tint?: string
  /** What a screen reader says; without it the picture is hidden from it. */
  label?: string
  className?: string
}

/** A picture icon in its own colours, or its shape in one colour. */
export function AssetIcon({ name, size = 24, tint, label, className }: AssetIconProps) {
  const source = `/assets/images/icons/${name}.png`
  const classes = [styles.picture, tint && styles.tinted, className].filter(Boolean).join(' ')
  if (!tint)
    return <img className={classes} src={source} width={size} height={size} alt={label ?? ''} draggable={false} />

  const style = { inlineSize: size, blockSize: size, backgroundColor: tint, '--picture': `url("${source}")` }
  return (
    <span
      className={classes}
      style={style as CSSProperties}
      {...(label === undefined ? { 'aria-hidden': true } : { role: 'img', 'aria-label': label })}
    />
  )
}
