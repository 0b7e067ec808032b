import { useCallback, useEffect, useState } from 'react'
import { useLatest, useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ChatAgent } from '#/model/chat/ChatAgent'
import { ChatTtsPlaybackController } from '#/model/chat/ChatTtsPlaybackController'
import type { Conversation } from '#/model/chat/Conversation'
import { MessageInfo } from '#/model/chat/MessageInfo'
import { Device } from '#/platform/Device'
import { Preferences } from '#/platform/Preferences'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { voiceSettingsOf } from '#/views/chat/voiceSettingsOf'

/**
 * Reads the coming replies aloud if "tts_auto_play_enabled" is set, and only while the page is seen. Gives the way to end
 * it.
 */
export function useSpokenReplies(conversation: Conversation, agent: ChatAgent | undefined) {
  const services = useServices()
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const device = useService(Device)
  const isOnTop = useStore(useService(Navigator), useIsOnTop())
  const [speech] = useState(() => ChatTtsPlaybackController.open(services))
  const [isWanted] = useState(() => services.get(Preferences).get('tts_auto_play_enabled') === 'true')
  const voice = useLatest(voiceSettingsOf(agent))
  const status = useStore(speech, (state) => state.status)
  useEffect(() => {
    if (status === 'failed') showToast(sprintf('TTS playback failed'))
  }, [status, showToast, sprintf])

  useEffect(() => {
    if (!isWanted || !isOnTop) return
    const { other } = conversation.dialogue
    // What stands there when the page opens is silent, but for a reply that still grows.
    let before = conversation.state.messages.find((message) => !MessageInfo.isActiveStream(message))
    let hasBegun = conversation.state.status === 'ready'
    const offs = [
      conversation.subscribe(() => {
        const { messages, status } = conversation.state
        const [newest] = messages
        if (!hasBegun) {
          hasBegun = status === 'ready'
          before = newest
        }
        if (newest && newest !== before && newest.fromUserId === other && device.state === 'resumed')
          speech.speak(newest, voice.current)
      }),
      device.onState((state) => state !== 'resumed' && speech.stop(`app_lifecycle_${state}`)),
    ]
    return () => {
      for (const off of offs) off()
      speech.stop('route_push_next')
    }
  }, [conversation, speech, voice, device, isWanted, isOnTop])

  return useCallback((reason: string) => speech.stop(reason), [speech])
}
