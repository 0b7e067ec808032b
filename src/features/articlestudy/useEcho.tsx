/*
 * Runs the speaking exercise in a sheet over the article. The lesson is paused first, then the
 * microphone is asked for, and only then does the lesson enter its echo state, which ends when the
 * sheet closes. The sheet reports each change of sentence, so the article can go on from where the
 * exercise stopped.
 */
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Microphone } from '#/platform/Microphone'
import { useIsOnTop } from '#/ui/navigator'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { startOf } from './ArticleLesson'
import { EchoDialog } from './EchoDialog'
import type { Practised } from './Studied'

/** Opens the exercise in which the learner speaks after the article, as soon as the microphone may be used. */
export function useEcho({ article, sentences, lesson, place, onReturn }: Practised) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const microphone = useService(Microphone)
  const { showToast } = useService(Toasts)
  const isOnTop = useIsOnTop()
  return async () => {
    if (!sentences[place.state.index]) return showToast(sprintf('No sentence available'))
    // Read before the pause, so that a refused microphone lets the article play on only if it was
    // playing.
    const isHeard = lesson.isGoingOn
    lesson.pause()
    const isAllowed = await microphone.allow()
    if (!isOnTop()) return // the learner didn't wait for it
    if (!isAllowed) {
      if (isHeard) void lesson.play()
      return showToast(sprintf('Please allow the microphone, so that you can hear your own voice.'))
    }
    const end = lesson.beginEcho()
    let last = place.state.index
    await sheets.showCustomModalBottomSheet(
      <EchoDialog
        article={article}
        sentences={sentences}
        firstIndex={last}
        isHeard={isHeard}
        lesson={lesson}
        onIndexChange={(index) => {
          last = index
        }}
        onHeard={() => isOnTop() && void lesson.play()}
      />,
      { label: sprintf('player.Echo') },
    )
    // Comes before the checks below, so the echo state ends even if the lesson is no longer
    // current. Opened at index 3 and left at 5, the exercise has the lesson seek to the start of
    // sentence 5.
    end()
    const sentence = sentences[last]
    if (!sentence || !lesson.isCurrent) return
    lesson.seek(startOf(sentence))
    onReturn()
  }
}
