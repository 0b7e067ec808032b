import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import { lineDirection } from '#/ui/gesture'
import styles from './TabBar.module.css'
import { CustomerUnderlineTabIndicator } from './TabIndicators'

interface TabBarProps {
  tabs: readonly string[]
  /** Stand before the names. */
  icons?: readonly ReactNode[]
  index: number
  onIndexChange: (index: number) => void
  /** "fill" shares the width out equally; "start" lines the tabs up from the start and scrolls when they are many. */
  layout?: 'fill' | 'start'
  /** Stands on the lower edge of the chosen tab. */
  indicator?: ReactNode
  /** Other sizes and weights of the labels: `[aria-selected=true]` is the chosen one. */
  className?: string
}

/** Names above a `Pager`: `<TabBar tabs={tabs} {...position} />` and `<Pager tabs={tabs} count={tabs.length} {...position}>`. */
export function TabBar({ tabs, icons, index, onIndexChange, layout = 'fill', indicator, className = '' }: TabBarProps) {
  const bar = useRef<HTMLDivElement>(null)
  const place = useRef<HTMLDivElement>(null)
  const names = tabs.join()

  // biome-ignore lint/correctness/useExhaustiveDependencies: other names are other buttons
  useLayoutEffect(() => {
    const tab = bar.current?.children[index]
    if (!(tab instanceof HTMLElement)) return
    const follow = () => {
      if (!bar.current || !place.current) return
      place.current.style.translate = `${tab.offsetLeft}px`
      place.current.style.width = `${tab.offsetWidth}px`
      bar.current.scrollLeft = tab.offsetLeft + (tab.offsetWidth - bar.current.clientWidth) / 2
    }
    follow()
    const observer = new ResizeObserver(follow)
    observer.observe(tab)
    return () => observer.disconnect()
  }, [index, names])

  const turnByKeys = (event: KeyboardEvent<HTMLDivElement>) => {
    const line = lineDirection(event.currentTarget)
    const step = { ArrowRight: line, ArrowLeft: -line }[event.key]
    const next = index + (step ?? 0)
    if (!step || !tabs[next]) return
    event.preventDefault()
    event.currentTarget.querySelectorAll('button')[next]?.focus()
    onIndexChange(next)
  }

  return (
    <div
      ref={bar}
      role="tablist"
      className={`${styles.bar} ${CommonStyle.softSides} ${className}`}
      data-layout={layout}
      onKeyDown={turnByKeys}
    >
      {tabs.map((tab, position) => (
        <button
          key={tab}
          type="button"
          role="tab"
          className={styles.tab}
          aria-selected={position === index}
          tabIndex={position === index ? 0 : -1}
          onClick={() => onIndexChange(position)}
        >
          {icons?.[position]}
          {tab}
        </button>
      ))}
      <div ref={place} className={styles.place}>
        {indicator ?? <CustomerUnderlineTabIndicator />}
      </div>
    </div>
  )
}
