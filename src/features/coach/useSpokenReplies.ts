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
    let coming: string | undefined
    const offs = [
      conversation.onReply((key) => {
        coming = key
      }),
      conversation.subscribe(() => {
        const reply = coming && conversation.state.messages.find((message) => MessageInfo.keyOf(message) === coming)
        if (reply && device.state === 'resumed') speech.speak(reply, voice.current)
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
