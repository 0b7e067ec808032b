/*
 * Joins the saved look, the recording state of the lesson and the sheet with the settings.
 * Starting from the sheet closes it with `true`, which begins the recording and brings the text to
 * the current sentence.
 */
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import type { ArticleLesson } from './ArticleLesson'
import { RecordingSettingsDialog } from './presentation/RecordingSettingsDialog'
import { RecordingUiModeSettings } from './presentation/RecordingUiModeSettings'
import type { TextFollower } from './TextFollower'

/** Shows an article as it is to look in films of the app, and plays it for them. */
export function usePresentation(lesson: ArticleLesson, follower: TextFollower) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const { showToast } = useService(Toasts)
  const config = useStore(useService(RecordingUiModeSettings), (state) => state.config)
  // This follows the lesson, not the settings: the look can be turned on while nothing is being
  // recorded.
  const isRecording = useStore(lesson, (state) => state.mode === 'recording')

  const showSettings = async () => {
    const isStarted = await sheets.showCustomModalBottomSheet<boolean>(
      (sheet) => <RecordingSettingsDialog onStart={() => sheet.close(true)} />,
      { title: sprintf('Recording Settings'), showCloseAction: true, showSplitDivider: true, fixedHeight: '65dvh' },
    )
    // A sheet closed in any other way gives no `true`, so the lesson is left as it was.
    if (!isStarted) return
    // The callback runs when the lesson reports how the playback ended, not when it starts.
    lesson.record((isHeard) => showToast(sprintf(isHeard ? 'Recording completed' : 'Playback failed, tap to retry')))
    follower.syncToCurrentSentence()
  }
  return { config, isRecording, showSettings: () => void showSettings() }
}
