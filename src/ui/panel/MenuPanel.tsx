import type { ReactNode } from 'react'
import { useLatest, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { IconButton } from '#/ui/controls'
import { Icon, type IconName } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { Modal } from '#/ui/page'
import { MenuList } from './MenuList'
import styles from './MenuPanel.module.css'

export interface MenuItemDataModel<Key extends string = string> {
  /** Tells the entries apart for who is told of the choice. */
  readonly key: Key
  readonly title: string
  readonly icon: IconName | Exclude<ReactNode, string>
  readonly iconSize?: number
  readonly isDestructive?: boolean
}

interface MenuPanelProps<Key extends string> {
  items: readonly MenuItemDataModel<Key>[]
  onSelected: (item: MenuItemDataModel<Key>) => void
  /** The button's own picture; three dots without it. */
  icon?: ReactNode
  /** What the button means, for screen readers; "More" without it. */
  label?: string
}

/** A button that opens a menu of actions below itself. */
export function MenuPanel<Key extends string>({ items, onSelected, icon, label }: MenuPanelProps<Key>) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const name = label ?? sprintf('More')
  const latest = useLatest(onSelected) // its page may have changed while the menu was open

  const openMenu = async (button: DOMRect) => {
    const menu = navigator.open<MenuItemDataModel<Key>>({
      kind: 'popup',
      content: (route) => <Menu label={name} items={items} button={button} onClose={route.close} />,
    })
    const item = await menu.result
    if (item) latest.current(item)
  }
  return (
    <IconButton
      label={name}
      aria-haspopup="menu"
      onClick={(event) => void openMenu(event.currentTarget.getBoundingClientRect())}
    >
      {icon ?? <Icon name="more_vert" />}
    </IconButton>
  )
}

interface MenuProps<Key extends string> {
  label: string
  items: readonly MenuItemDataModel<Key>[]
  button: DOMRect
  onClose: (item?: MenuItemDataModel<Key>) => void
}

function Menu<Key extends string>({ label, items, button, onClose }: MenuProps<Key>) {
  // It hangs from the side of the screen that its button is nearer to.
  const isOnLeft = button.left + button.right < window.innerWidth
  const place = isOnLeft ? { left: Math.max(8, button.left) } : { right: Math.max(8, window.innerWidth - button.right) }
  return (
    <Modal
      label={label}
      className={styles.menu}
      style={{ top: button.bottom + 10, ...place }}
      onTapOutside={() => onClose()}
    >
      <MenuList label={label}>
        {items.map((item) => (
          <button
            key={item.key}
            type="button"
            role="menuitem"
            className={styles.item}
            data-destructive={item.isDestructive || undefined}
            onClick={() => onClose(item)}
          >
            {typeof item.icon === 'string' ? (
              <Icon name={item.icon as IconName} size={item.iconSize ?? 18} />
            ) : (
              item.icon
            )}
            {item.title}
          </button>
        ))}
      </MenuList>
    </Modal>
  )
}
