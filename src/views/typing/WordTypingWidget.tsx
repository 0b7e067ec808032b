import { type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { useStore } from '#/base/react'
import type { WordTypingController } from '#/model/typing/WordTypingController'
import { useLongPress } from '#/ui/gesture'
import { Pager } from '#/ui/list'
import { TypingField } from './TypingField'
import { TypingHintPanel } from './TypingHintPanel'
import { TypingProgressBar } from './TypingProgressBar'
import { TypingStatisticsPanel } from './TypingStatisticsPanel'
import { TypingWordCard } from './TypingWordCard'
import styles from './WordTypingWidget.module.css'

interface WordTypingWidgetProps {
  /** From `useWordTyping`. */
  run: WordTypingController
  showProgressBar?: boolean
  showStatisticsPanel?: boolean
  /** Otherwise it shows only while a mistake stops the learner. */
  alwaysShowHintPanel?: boolean
  /** Whether the finger may turn the cards. */
  enableSwipe?: boolean
  /** Under the typed text of each card. */
  footer?: ReactNode
  /** A `TypingField` of the page, for several exercises that take turns: the keyboard stays between them. */
  sharedField?: RefObject<HTMLInputElement | null>
}

/** The typing exercise that all pages share: its words on cards, and the field that takes the keys. It fills its place. */
export function WordTypingWidget(widget: WordTypingWidgetProps) {
  const { run, enableSwipe = true, footer } = widget
  const ownField = useRef<HTMLInputElement>(null)
  const field = widget.sharedField ?? ownField
  const currentIndex = useStore(run, (state) => state.currentIndex)
  const status = useStore(run, (state) => state.status)
  const hasWordError = useStore(run, (state) => state.input.hasWordError)
  const longPress = useLongPress(() => run.toggleHint())

  const takeKeys = () => field.current?.focus({ preventScroll: true })

  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the exercise begins
  useEffect(() => {
    if (status === 'running') takeKeys()
  }, [status])

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the field is what a keyboard and a screen reader reach
    // biome-ignore lint/a11y/useKeyWithClickEvents: they type into it
    <div
      className={styles.view}
      {...longPress}
      onMouseDown={(event) => event.preventDefault()} // the field keeps the keyboard
      onClick={takeKeys}
    >
      <div className={styles.cards}>
        <Pager
          count={run.words.length}
          index={currentIndex}
          onIndexChange={(index) => run.onPageChanged(index)}
          isEnabled={enableSwipe && status !== 'ending' && status !== 'completed'}
        >
          {(index) => <TypingWordCard run={run} index={index} footer={footer} />}
        </Pager>
      </div>
      {(widget.alwaysShowHintPanel || hasWordError) && <TypingHintPanel run={run} />}
      {widget.showProgressBar && <TypingProgressBar run={run} />}
      {widget.showStatisticsPanel && <TypingStatisticsPanel run={run} />}
      {!widget.sharedField && <TypingField ref={ownField} run={run} />}
    </div>
  )
}
