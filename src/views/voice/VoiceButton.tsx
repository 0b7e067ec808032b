import type { ReactNode } from 'react'
import { useService, useStore } from '#/base/react'
import type { VoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { AudioAnimationWidget, type UIVoicePlayState } from '#/ui/motion'
import { useSay } from './useSay'

/** Whether the app's voice says this at the moment. Sources of the same key are the same sound. */
export function useVoicePlayState(key: string): UIVoicePlayState {
  return useStore(useService(WordVoicePlayer), ({ status, voiceSource }) => {
    if (voiceSource?.key !== key) return 'prepared'
    return status === 'BUFFERING' ? 'loading' : status === 'PLAYING' ? 'playing' : 'prepared'
  })
}

interface VoiceButtonProps {
  source: VoiceSource
  /** Of the icon, in pixels. */
  size?: number
  /** Any CSS colour. */
  color?: string
  bgColor?: string
  /** After the icon. */
  text?: string
  /** After the button, outside its background. */
  trailingWidget?: ReactNode
}

/** Says a word or a sentence: `<VoiceButton source={WordVoiceSource.fromText('apple')} />`. */
export function VoiceButton({ source, ...look }: VoiceButtonProps) {
  const say = useSay()
  return <AudioAnimationWidget {...look} state={useVoicePlayState(source.key)} onTap={() => void say(source)} />
}
