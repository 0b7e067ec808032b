import { useSprintf } from '#/i18n/react'
import { Icon } from '#/ui/icon'
import { BatchBar } from '#/ui/list'
import type { BatchEditing } from './useBatchEditing'

interface RemovalBarProps {
  editing: BatchEditing
  onRemove: () => void
}

/** Takes the marked articles out of their library or group. */
export function RemovalBar({ editing, onRemove }: RemovalBarProps) {
  const sprintf = useSprintf()
  return (
    <BatchBar
      isAllSelected={editing.isAll}
      onToggleAll={editing.toggleAll}
      isEnabled={editing.chosen.length > 0}
      onAction={onRemove}
      isDestructive
      action={
        <>
          <Icon name="remove" size={20} />
          {sprintf('Remove')}
        </>
      }
    />
  )
}
