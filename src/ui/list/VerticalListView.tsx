import { Fragment, type ReactNode } from 'react'
import { ItemTile } from '#/ui/panel'

interface Row {
  readonly title: string
  readonly isEnabled?: boolean
  /** What stands right after the row: a divider, rows that belong to it. */
  readonly children?: ReactNode
}

export type ItemModel =
  | (Row & { readonly type: 'text'; readonly value?: string; readonly onTap: () => void })
  | (Row & { readonly type: 'switch'; readonly value: boolean; readonly onTap: (isOn: boolean) => void })

/** Option rows from their descriptions. A value is the main line of its row, with the title below. */
export function VerticalListView({ items }: { items: readonly ItemModel[] }) {
  return items.map((item) => (
    <Fragment key={item.title}>
      {item.type === 'switch' ? (
        <ItemTile
          type="switchItem"
          title={item.title}
          value={item.value}
          isEnabled={item.isEnabled}
          onTap={item.onTap}
        />
      ) : (
        <ItemTile
          title={item.value ?? item.title}
          subtitle={item.value === undefined ? undefined : item.title}
          isEnabled={item.isEnabled}
          onTap={item.onTap}
        />
      )}
      {item.children}
    </Fragment>
  ))
}
