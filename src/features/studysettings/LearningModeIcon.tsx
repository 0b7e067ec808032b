import type { LearningMode } from '#/model/settings/StudySettingsService'
import { LineIcon } from '#/ui/icon'

const lines: Readonly<Record<LearningMode, string>> = {
  // Sparks, cards and a keyboard.
  rich: 'M10 4l1.8 5.2L17 11l-5.2 1.8L10 18l-1.8-5.2L3 11l5.2-1.8zM18 3l.8 2.2L21 6l-2.2.8L18 9l-.8-2.2L15 6l2.2-.8zM18.5 15l.7 1.8 1.8.7-1.8.7-.7 1.8-.7-1.8-1.8-.7 1.8-.7z',
  normal:
    'M8 7h11a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2zM3 16V5a2 2 0 0 1 2-2h11M10 12h7M10 16h4',
  typing:
    'M4 6h16a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2zM6 10h.01M10 10h.01M14 10h.01M18 10h.01M8 14h8',
}

export const LearningModeIcon = ({ mode }: { mode: LearningMode }) => (
  <LineIcon path={lines[mode]} size={28} strokeWidth={1.7} />
)
