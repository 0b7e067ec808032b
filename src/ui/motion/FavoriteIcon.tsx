import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react'
import { useLatest } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import { animate } from './animate'
import styles from './FavoriteIcon.module.css'

interface FavoriteIconProps {
  isFavorite: boolean
  /** Whether it shows and can be tapped. */
  visible?: boolean
  /** Another number starts the animation that fits `isFavorite`: it pops up for a new favourite, or shrinks away. */
  animationTrigger: number
  /** Makes the change. Called once for each trigger, as its animation starts. */
  onAnimationStart?: () => void
  onTap?: () => void
  padding?: CSSProperties['padding']
}

const add = { scale: [0, 1, 2.5, 1], offset: [0, 2 / 7, 4 / 7, 1] }
const remove = { scale: [1, 0.5, 0], offset: [0, 2 / 3, 1] }

/** The small heart of a collected sentence. */
export function FavoriteIcon(icon: FavoriteIconProps) {
  const { isFavorite, visible = true, animationTrigger, onAnimationStart, onTap, padding } = icon
  const sprintf = useSprintf()
  const heart = useRef<SVGSVGElement>(null)
  const trigger = useRef(animationTrigger)
  const latest = useLatest({ isFavorite, onAnimationStart })
  const [isRemoving, setRemoving] = useState(false)

  useLayoutEffect(() => {
    if (trigger.current === animationTrigger) return
    trigger.current = animationTrigger
    const wasFavorite = latest.current.isFavorite
    if (heart.current) {
      for (const other of heart.current.getAnimations()) other.cancel()
      const animation = animate(heart.current, wasFavorite ? remove : add, {
        duration: 400,
        easing: wasFavorite ? 'ease-in-out' : 'ease-out',
      })
      setRemoving(wasFavorite && animation !== null)
      if (animation) animation.onfinish = () => setRemoving(false)
    }
    latest.current.onAnimationStart?.()
  }, [animationTrigger, latest])

  const isFilled = isFavorite || isRemoving
  return (
    <button
      type="button"
      aria-label={sprintf('collect.Favorite')}
      aria-pressed={isFavorite}
      className={`${styles.icon} ${CommonStyle.touchTarget}`}
      style={{ padding }}
      disabled={!visible || !onTap}
      data-hidden={!(visible || isRemoving) || undefined}
      data-filled={isFilled || undefined}
      onClick={onTap}
    >
      <svg ref={heart} width="14" height="14" viewBox="0 0 24 24" aria-hidden="true">
        <path d="M12 20.7C7 17 2.8 13.4 2.8 8.9 2.8 6 5 3.8 7.7 3.8c1.8 0 3.4 1 4.3 2.5.9-1.5 2.5-2.5 4.3-2.5 2.7 0 4.9 2.2 4.9 5.1 0 4.5-4.2 8.1-9.2 11.8z" />
      </svg>
    </button>
  )
}
