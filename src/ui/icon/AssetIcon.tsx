import type { CSSProperties } from 'react'
import type { AssetIconName } from './assetIconNames'
import styles from './icons.module.css'

interface AssetIconProps {
  name: AssetIconName
  /** Edge length in pixels. */
  size?: number
  /** A CSS colour for its shape. Without it the picture keeps its own colours, and turns white in the dark. */
  tint?: string
  /** What a screen reader says; without it the picture is hidden from it. */
  label?: string
  className?: string
}

/** A picture icon in its own colours, or its shape in one colour. */
export function AssetIcon({ name, size = 24, tint, label, className = '' }: AssetIconProps) {
  const picture = `url("/assets/images/icons/${name}.png")`
  return (
    <span
      className={`${styles.picture} ${className}`}
      style={{ inlineSize: size, blockSize: size, '--picture': picture, '--tint': tint } as CSSProperties}
      data-tinted={tint !== undefined || undefined}
      {...(label === undefined ? { 'aria-hidden': true } : { role: 'img', 'aria-label': label })}
    />
  )
}
