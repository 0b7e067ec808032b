import { useCallback, useEffect, useState } from 'react'
import { useLatest, useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ChatAgent } from '#/model/chat/ChatAgent'
import { ChatTtsPlaybackController } from '#/model/chat/ChatTtsPlaybackController'
import type { Conversation } from '#/model/chat/Conversation'
import { MessageInfo } from '#/model/chat/MessageInfo'
import { VoiceRoundTrip } from '#/model/chat/VoiceRoundTrip'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { Device } from '#/platform/Device'
import { Preferences } from '#/platform/Preferences'
import { Navigator, useRoute } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { voiceSettingsOf } from '#/views/chat/voiceSettingsOf'

/**
 * Reads the coming replies aloud: the coach's to what the learner has said, and all if "tts_auto_play_enabled" is set. Only
 * while the page is seen, also below a dialog, and never while the learner speaks. Gives the way to end it.
 */
export function useSpokenReplies(conversation: Conversation, agent: ChatAgent | undefined) {
  const services = useServices()
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const device = useService(Device)
  const floor = useService(SoundFloor)
  const { id } = useRoute()
  const navigator = useService(Navigator)
  const isInSight = useStore(navigator, () => navigator.page?.id === id)
  const [speech] = useState(() => ChatTtsPlaybackController.open(services))
  const [roundTrip] = useState(() => VoiceRoundTrip.open(services))
  const [isAlwaysWanted] = useState(() => services.get(Preferences).get('tts_auto_play_enabled') === 'true')
  const partner = useLatest(agent)
  // No more than that: each sentence that begins or ends would draw the whole page, beside the words that just come.
  const isFailed = useStore(speech, ({ status }) => status === 'failed')
  useEffect(() => {
    if (isFailed) showToast(sprintf('TTS playback failed'))
  }, [isFailed, showToast, sprintf])

  useEffect(() => {
    if (!isInSight) return
    let coming: string | undefined
    const isWanted = ({ streamRequestId }: MessageInfo) => {
      // A reply that doesn't say what it answers answers the latest.
      const question = conversation.state.messages.find(({ clientId, fromUserId }) =>
        streamRequestId ? clientId === streamRequestId : fromUserId !== conversation.dialogue.other,
      )
      return isAlwaysWanted || (question?.messageType === 'voice' && partner.current?.agentType === 'COACH')
    }
    const offs = [
      conversation.onReply((key) => {
        coming = key
      }),
      conversation.subscribe(() => {
        const { messages } = conversation.state
        roundTrip.follow(messages)
        const reply = coming && messages.find((message) => MessageInfo.keyOf(message) === coming)
        if (reply && device.state === 'resumed' && !floor.isListening && isWanted(reply))
          speech.speak(reply, voiceSettingsOf(partner.current), roundTrip.timingOf(reply))
      }),
      device.onState((state) => state !== 'resumed' && speech.stop(`app_lifecycle_${state}`)),
    ]
    return () => {
      for (const off of offs) off()
      speech.stop('route_push_next')
    }
  }, [conversation, speech, roundTrip, partner, device, floor, isAlwaysWanted, isInSight])

  return useCallback((reason: string) => speech.stop(reason), [speech])
}
