import { useRef } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { WordLearningSession } from '#/model/learning/WordLearningSession'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import type { TypingDictationSettings } from '#/model/typing/TypingDictationSettings'
import { IconButton } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { AnimatedTapWidget } from '#/ui/motion'
import { MenuPanel } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { useWordErrorReport } from '#/views/reports/useWordErrorReport'
import { TypingSettingsDialog } from '#/views/typing/TypingSettingsDialog'
import { FavoriteWordButton } from '#/views/words/FavoriteWordButton'

/** Clear of the word. */
export const toastPosition = { align: 'top', offset: 75 } as const

interface LearningActionsProps {
  session: WordLearningSession
  dictationSettings: TypingDictationSettings
}

/** What the learner can do with the word that is asked. */
export function LearningActions({ session, dictationSettings }: LearningActionsProps) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const { showToast } = useService(Toasts)
  const reportError = useWordErrorReport()
  const learningMode = useStore(useService(StudySettingsService), (state) => state.learningMode)
  const question = useStore(session, (state) => state.question)
  const canClaim = useStore(session, (state) => state.status === 'asking' && !state.question?.isVerification)
  const isTold = useRef(false)

  const tellOnce = () => {
    if (!isTold.current) showToast(sprintf('Word added to favorite.'), toastPosition)
    isTold.current = true
  }
  const showTypingSettings = () =>
    void sheets.showCustomModalBottomSheet(
      <TypingSettingsDialog dictationSettings={dictationSettings} showDictationToggle={false} />,
      { title: sprintf('Typing Settings') },
    )
  const typingSettings = {
    key: 'TypingSettings',
    title: sprintf('Typing Settings'),
    icon: 'chat_input_keyboard',
  } as const
  return (
    <>
      <FavoriteWordButton word={question?.task.word ?? ''} onAdded={tellOnce} />
      <AnimatedTapWidget enabled={canClaim}>
        <IconButton label={sprintf('Mark as familiar')} disabled={!canClaim} onClick={() => session.claimFamiliar()}>
          <Icon name="markAsFamiliar" size={22} />
        </IconButton>
      </AnimatedTapWidget>
      <MenuPanel
        items={[
          ...(learningMode === 'normal' ? [] : [typingSettings]),
          { key: 'ReportError', title: sprintf('Report error'), icon: 'report' },
        ]}
        onSelected={({ key }) => {
          if (key === 'TypingSettings') showTypingSettings()
          else reportError({ word: question?.task.word ?? '', dictId: '' }, 'WordLearning')
        }}
      />
    </>
  )
}
