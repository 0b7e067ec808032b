import type { ReactNode } from 'react'
import type { TextKey } from '#/i18n/AppLocalizations'
import type { SentencePlayMode } from '#/model/sentenceplayer/SentencePlaybackSettingsProvider'
import { LineIcon } from '#/ui/icon'

export const headphones =
  'M4 15v-2.5a8 8 0 0 1 16 0V15M4 14.5h3V20H5.5A1.5 1.5 0 0 1 4 18.5zM20 14.5h-3V20h1.5a1.5 1.5 0 0 0 1.5-1.5z'

interface ModeLook {
  readonly title: TextKey
  readonly icon: ReactNode
}

/** How the learner knows each way of listening, in the order in which they are offered. */
export const playModes: Readonly<Record<SentencePlayMode, ModeLook>> = {
  normal: { title: 'Normal', icon: <LineIcon size={20} path="M4 6.5h16M4 12h16M4 17.5h10" /> },
  blind_listen: { title: 'Blind Listen', icon: <LineIcon size={20} path={headphones} /> },
  dictation: {
    title: 'Dictation',
    icon: <LineIcon size={20} path="M4 6.5h12M4 12h6M4 17.5h4M11.5 19.5l.7-3 6.6-6.6 2.3 2.3-6.6 6.6z" />,
  },
}
