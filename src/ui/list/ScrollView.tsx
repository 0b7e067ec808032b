import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import type { DragState } from '#/ui/gesture'
import { Icon, type IconName } from '#/ui/icon'
import { Spinner } from '#/ui/loading'
import { HiddenButton } from './HiddenButton'
import type { PullGesture, PullHandlers } from './PullGesture'
import styles from './ScrollView.module.css'

export interface ScrollViewHandle {
  readonly element: HTMLElement
  /** As if the learner had pulled: also while another refresh is on its way, which then no longer counts. */
  refresh(): Promise<void>
}

interface ScrollViewProps {
  /** Offers pull to refresh. Says whether it succeeded; the message is the page's affair. */
  onRefresh?: () => Promise<boolean>
  /** The distance from the top, each time it changes. */
  onScroll?: (offset: number) => void
  ref?: Ref<ScrollViewHandle>
  className?: string
  children: ReactNode
}

const looks = {
  idle: { text: 'pull_to_refresh', icon: 'refresh' },
  pulling: { text: 'pull_to_refresh', icon: 'refresh' },
  released: { text: 'release_to_refresh', icon: 'refresh' },
  refreshing: { text: 'refreshing', icon: null },
  succeeded: { text: 'refresh_succeeded', icon: 'succeeded' },
  failed: { text: 'refresh_failed', icon: 'failed' },
} satisfies Record<string, { text: TextKey; icon: IconName | null }>

type Phase = keyof typeof looks

/** How far the indicator has to come down, and where it stays while it works. */
const triggerDistance = 70

/** The indicator follows the finger with growing resistance and never comes further than twice its way. */
const resist = (distance: number) => 2 * triggerDistance * (1 - Math.exp(-distance / (2.5 * triggerDistance)))

/** Fills its place and scrolls what it holds, with pull to refresh where the page wants it. */
export function ScrollView({ onRefresh, onScroll, ref, className = '', children }: ScrollViewProps) {
  const sprintf = useSprintf()
  const [phase, setPhase] = useState<Phase>('idle')
  const scroller = useRef<HTMLDivElement>(null)
  const indicator = useRef<HTMLDivElement>(null)
  const turn = useRef(0)

  const refresh = async () => {
    if (!onRefresh) return
    const own = ++turn.current
    let isDone = false
    setPhase('refreshing')
    try {
      isDone = await onRefresh()
    } finally {
      if (own === turn.current) setPhase(isDone ? 'succeeded' : 'failed')
    }
  }
  useImperativeHandle(ref, () => ({ element: scroller.current as HTMLDivElement, refresh }))

  const isPullable = Boolean(onRefresh)
  const [Gesture, setGesture] = useState<typeof PullGesture>()
  const [getHandlers, setGetHandlers] = useState<() => PullHandlers>()
  useEffect(() => {
    if (isPullable)
      import('./PullGesture').then(
        ({ PullGesture }) => setGesture(() => PullGesture),
        () => {}, // the hidden button refreshes, too
      )
  }, [isPullable])
  const accepts = ({ movement: [, distance] }: DragState) =>
    phase !== 'refreshing' && distance > 0 && scroller.current?.scrollTop === 0
  const pull = ({ last, canceled, movement: [, distance] }: DragState) => {
    const way = resist(Math.max(0, distance)) / triggerDistance
    indicator.current?.style.setProperty('--way', String(way))
    if (!last) setPhase(way < 1 ? 'pulling' : 'released')
    else if (way < 1 || canceled) setPhase('idle')
    else void refresh()
  }

  const { text, icon } = looks[phase]
  return (
    <div className={`${styles.frame} ${className}`}>
      {isPullable && Gesture && (
        <Gesture accepts={accepts} onDrag={pull} onReady={(get) => setGetHandlers(() => get)} />
      )}
      {onRefresh && <HiddenButton onClick={() => void refresh()}>{sprintf('Refresh')}</HiddenButton>}
      <div
        {...(isPullable && getHandlers?.())}
        ref={scroller}
        className={`${styles.scroller} ${CommonStyle.softEdges}`}
        data-pulls={(isPullable && getHandlers !== undefined) || undefined}
        onScroll={({ target, currentTarget }) => {
          if (target !== currentTarget) return
          currentTarget.toggleAttribute('data-scrolled', currentTarget.scrollTop > 0)
          onScroll?.(currentTarget.scrollTop)
        }}
      >
        {children}
      </div>
      {onRefresh && (
        <div
          ref={indicator}
          className={styles.indicator}
          role="status"
          data-phase={phase}
          onTransitionEnd={() => (phase === 'succeeded' || phase === 'failed') && setPhase('idle')}
        >
          {icon ? <Icon name={icon} size={18} /> : <Spinner size={18} />}
          {sprintf(text)}
        </div>
      )}
    </div>
  )
}
