import { useServices } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { VoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { Toasts } from '#/ui/toast'

/** Says what the learner has tapped; with "toggle", a second tap ends it. Who hears nothing is told what to do. */
export function useSay(how: 'play' | 'toggle' = 'play') {
  const sprintf = useSprintf()
  const { get } = useServices()
  return async (source: VoiceSource) => {
    const player = get(WordVoicePlayer)
    await player[how](source)
    const { status, voiceSource } = player.state
    const isSilent = status === 'ERROR' && voiceSource === source
    if (isSilent) get(Toasts).showToast(sprintf('Check your connection and try again.'))
  }
}
