import { useDrag } from '@use-gesture/react'
import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import styles from './DeveloperButton.module.css'

const size = 50

/** Opens the log from anywhere. It floats over every page while developer mode shows it, and can be pushed aside. */
export function DeveloperButton() {
  const navigator = useService(Navigator)
  const sprintf = useSprintf()
  const [isLogOpen, setIsLogOpen] = useState(false)
  const [position, setPosition] = useState(() => ({ x: window.innerWidth - 70, y: window.innerHeight - 200 }))

  const drag = useDrag(
    ({ delta: [x, y], last }) => {
      setPosition((now) => {
        const next = { x: now.x + x, y: now.y + y }
        return last ? { x: clamp(next.x, window.innerWidth), y: clamp(next.y, window.innerHeight) } : next
      })
    },
    { filterTaps: true },
  )

  const openLog = async () => {
    setIsLogOpen(true)
    await navigator.navigateTo('/log')
    setIsLogOpen(false)
  }

  if (isLogOpen) return null
  return (
    <button
      type="button"
      {...drag()}
      className={styles.button}
      // A phone that is turned has another place for it.
      style={{ left: `min(${position.x}px, 100% - ${size}px)`, top: `min(${position.y}px, 100% - ${size}px)` }}
      aria-label={sprintf('Log')}
      onClick={openLog}
    >
      <Icon name="checklist" />
    </button>
  )
}

const clamp = (value: number, end: number) => Math.min(Math.max(value, 0), end - size)
