import type { ReactNode } from 'react'
import type { TextKey } from '#/i18n/AppLocalizations'
import type { SentencePlayMode } from '#/model/sentenceplayer/SentencePlaybackSettingsProvider'
import { LineIcon, signs } from '#/ui/icon'

interface ModeLook {
  readonly title: TextKey
  readonly icon: ReactNode
}

/** How the learner knows each way of listening, in the order in which they are offered. */
export const playModes: Readonly<Record<SentencePlayMode, ModeLook>> = {
  normal: { title: 'Normal', icon: <LineIcon size={20} path="M4 6.5h16M4 12h16M4 17.5h10" /> },
  blind_listen: { title: 'Blind Listen', icon: <LineIcon size={20} path={signs.headphones} /> },
  dictation: {
    title: 'Dictation',
    icon: <LineIcon size={20} path="M4 6.5h12M4 12h6M4 17.5h4M11.5 19.5l.7-3 6.6-6.6 2.3 2.3-6.6 6.6z" />,
  },
}
