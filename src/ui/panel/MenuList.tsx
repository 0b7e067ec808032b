import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'

/** The entries of an open menu, buttons with the role "menuitem". The first has the focus, arrow keys lead to the others. */
export function MenuList({ label, children }: { label: string; children: ReactNode }) {
  const menu = useRef<HTMLDivElement>(null)
  useEffect(() => void menu.current?.querySelector('button')?.focus({ preventScroll: true }), [])

  const moveFocus = (event: KeyboardEvent<HTMLDivElement>) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (!step) return
    event.preventDefault()
    const entries = [...event.currentTarget.querySelectorAll('button')]
    const focused = entries.indexOf(document.activeElement as HTMLButtonElement)
    entries.at((focused + step) % entries.length)?.focus()
  }
  return (
    <div ref={menu} role="menu" aria-label={label} onKeyDown={moveFocus}>
      {children}
    </div>
  )
}
