/*
 * Turns a set of optional callbacks into the action list of a `SwipeRow`. A fixed table supplies
 * text, icon and colour, and the callbacks decide which entries appear.
 */
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { Icon, type IconName } from '#/ui/icon'
import type { SwipeAction } from './SwipeRow'

const looks = {
  copy: { text: 'Copy', icon: 'copy', color: 'var(--brand-strong)' },
  edit: { text: 'Edit', icon: 'edit', color: 'var(--brand-strong)' },
  rebuild: { text: 'Rebuild', icon: 'refresh', color: 'var(--brand-strong)' },
  remove: { text: 'Remove', icon: 'remove', color: 'var(--orange-strong)' },
  delete: { text: 'Delete', icon: 'list_item_delete', color: 'var(--error-strong)' },
} as const satisfies Record<string, { text: TextKey; icon: IconName; color: string }>

/** The usual actions of a `SwipeRow`, in their order: those for which there is something to do. */
export function useSwipeActions(runs: { readonly [Name in keyof typeof looks]?: (() => void) | undefined }) {
  const sprintf = useSprintf()
  // The order comes from the keys of `looks`, not from the caller: `{ delete, copy }` still gives
  // Copy before Delete. The cast is needed because `Object.keys` is typed as plain strings.
  return (Object.keys(looks) as (keyof typeof looks)[]).flatMap((name): SwipeAction[] => {
    const { text, icon, color } = looks[name]
    const onTap = runs[name]
    return onTap ? [{ label: sprintf(text), icon: <Icon name={icon} size={20} />, color, onTap }] : []
  })
}
