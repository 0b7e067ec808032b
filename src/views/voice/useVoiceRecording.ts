import { type MouseEvent, type PointerEvent, useEffect, useState } from 'react'
import { useLatest, useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import {
  type RecordingProblem,
  type VoiceRecording,
  VoiceRecordingManager,
} from '#/model/recording/VoiceRecordingManager'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

/** Says why nothing was recorded. */
export function useRecordingNotice(): (problem: RecordingProblem) => void {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const texts = {
    denied: sprintf('Microphone permission required'),
    failed: sprintf('Failed to start recording'),
    lost: sprintf('Operation failed, please try again'),
    'too-short': sprintf('Recording too short'),
    cancelled: sprintf('Recording cancelled'),
  }
  return (problem) => showToast(texts[problem])
}

/**
 * A button that records while it is held: `<button {...hold}>`, with a `VoiceRecordingOverlay` beside it. It ends with its
 * view, and when something else covers that.
 */
export function useVoiceRecording(onRecorded: (recording: VoiceRecording) => void) {
  const services = useServices()
  const [recorder] = useState(() => VoiceRecordingManager.open(services))
  const keep = useLatest(onRecorded)
  const notice = useLatest(useRecordingNotice())
  useEffect(() => {
    const offs = [
      recorder.onRecorded((recording) => keep.current(recording)),
      recorder.onProblem((problem) => notice.current(problem)),
      () => recorder.cancelRecording(),
    ]
    return () => {
      for (const off of offs) off()
    }
  }, [recorder, keep, notice])
  const isOnTop = useStore(useService(Navigator), useIsOnTop())
  useEffect(() => {
    if (!isOnTop) recorder.cancelRecording() // a button that is covered may never hear of its release
  }, [isOnTop, recorder])

  const stop = () => void recorder.stopRecording()
  const release = ({ isPrimary }: PointerEvent) => isPrimary && stop()
  const hold = {
    onPointerDown({ isPrimary, button, currentTarget, pointerId, clientY }: PointerEvent) {
      if (!isPrimary || button !== 0) return // a second finger changes nothing
      currentTarget.setPointerCapture(pointerId)
      void recorder.startRecording(clientY)
    },
    onPointerMove: ({ isPrimary, clientY }: PointerEvent) => isPrimary && recorder.handlePanUpdate(clientY),
    onPointerUp: release,
    onPointerCancel: release,
    onContextMenu: (event: MouseEvent) => event.preventDefault(), // a phone takes a long press for one
    /** Keyboards and screen readers can't hold it: they begin and end. */
    onClick({ detail }: MouseEvent) {
      if (detail > 0) return
      if (recorder.state.status === 'idle') void recorder.startRecording(0)
      else stop()
    },
  }
  return { recorder, hold }
}
