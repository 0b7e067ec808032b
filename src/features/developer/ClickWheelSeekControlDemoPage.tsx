import { useState } from 'react'
import { formatDuration } from '#/base/dates/formatDate'
import { useStore } from '#/base/react'
import { Store } from '#/base/Store'
import { Scrubbing } from '#/ui/gesture'
import { BackIconPanel, BasePage } from '#/ui/page'
import { ClickWheelSeekControl } from './ClickWheelSeekControl'
import styles from './ClickWheelSeekControlDemoPage.module.css'

interface State {
  readonly positionMs: number
  readonly committedMs?: number
}

/** A sound that nobody hears. */
class DemoTrack extends Store<State> {
  readonly durationMs = 874_000

  constructor() {
    super({ positionMs: 172_000 })
  }

  get positionMs() {
    return this.state.positionMs
  }

  seek(positionMs: number) {
    this.update({ positionMs, committedMs: positionMs })
  }
}

/** A finger that circles around the wheel goes through the whole sound in three turns. */
export function ClickWheelSeekControlDemoPage() {
  const [track] = useState(() => new DemoTrack())
  const [scrubbing] = useState(() => new Scrubbing(track))
  const { positionMs, committedMs } = useStore(track, (state) => state)
  const soughtMs = useStore(scrubbing, ({ by, positionMs }) => (by ? positionMs : undefined))
  const shownMs = soughtMs ?? positionMs
  return (
    <BasePage title="Click Wheel Seek Demo" leading={<BackIconPanel />}>
      <div className={styles.page} dir="ltr">
        <ClickWheelSeekControl label="Demo audio progress" track={track} scrubbing={scrubbing} positionMs={shownMs} />
        <p>
          {formatDuration(shownMs)} / {formatDuration(track.durationMs)}
        </p>
        <p>Committed: {formatDuration(committedMs ?? shownMs)}</p>
      </div>
    </BasePage>
  )
}
