/*
 * Draws one settings row in one of three forms: a row with a switch, a row that is a button, or
 * plain text. The `type` field picks the switch; otherwise the presence of `onTap` decides between
 * button and text. All three share the title block and the disabled mark.
 */
import type { ReactNode } from 'react'
import { Switch } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Arrow } from '#/ui/icon'
import styles from './ItemTile.module.css'

interface ItemTileProps {
  title: string
  subtitle?: string
  /** Before the title. */
  leading?: ReactNode
  /** At the end of the row, in place of the arrow. */
  trailing?: ReactNode
  isEnabled?: boolean
  /** Any CSS colour. */
  background?: string
}

interface PlainTileProps extends ItemTileProps {
  /**
   * Lets TypeScript tell the two kinds apart: after the check for 'switchItem', `value` and
   * `onTap` have the types of one kind.
   */
  type?: undefined
  /** The present setting. */
  value?: string | number
  /** Makes the whole row a button. */
  onTap?: () => void
}

interface SwitchTileProps extends ItemTileProps {
  type: 'switchItem'
  value?: boolean
  onTap: (isOn: boolean) => void
}

/** One row of a settings or profile list. */
export function ItemTile(tile: PlainTileProps | SwitchTileProps) {
  const { title, subtitle, leading, trailing, isEnabled = true, background } = tile
  // An enabled row gets `undefined`, which leaves the attribute out altogether, so a style may ask
  // for its mere presence.
  const shared = { style: { background }, 'data-disabled': !isEnabled || undefined }
  const texts = (
    <span className={styles.texts}>
      <span className={styles.title}>{title}</span>
      {subtitle !== undefined && <span className={`${CommonStyle.clamped} ${styles.subtitle}`}>{subtitle}</span>}
    </span>
  )

  // The row itself is no button here, since the switch takes the taps. `trailing` stands after the
  // switch and does not replace it.
  if (tile.type === 'switchItem')
    return (
      <div className={styles.tile} {...shared}>
        {leading}
        {texts}
        <Switch
          aria-label={title}
          className={styles.switch}
          checked={tile.value ?? false}
          disabled={!isEnabled}
          onChange={tile.onTap}
        />
        {trailing}
      </div>
    )

  // The arrow promises that a tap leads somewhere, so a row without `onTap` has none.
  const end = trailing ?? (tile.onTap && <Arrow />)
  const content = (
    <>
      {leading}
      {texts}
      {tile.value === undefined ? (
        end
      ) : (
        <span className={styles.end}>
          <bdi className={styles.value}>{tile.value}</bdi>
          {end}
        </span>
      )}
    </>
  )
  return tile.onTap ? (
    <button type="button" className={styles.tile} disabled={!isEnabled} onClick={tile.onTap} {...shared}>
      {content}
    </button>
  ) : (
    <div className={styles.tile} {...shared}>
      {content}
    </div>
  )
}
