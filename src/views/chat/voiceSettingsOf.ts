import type { ChatAgent } from '#/model/chat/ChatAgent'
import type { VoiceSettings } from '#/model/voice/VoiceSource'

/** How the replies of a partner sound; as the learner has chosen for the dictionary where nothing else is set. */
export const voiceSettingsOf = (agent: ChatAgent | undefined): VoiceSettings => {
  const { gender, rateMultiplier } = agent?.parameters ?? {}
  return {
    gender: gender === 'male' || gender === 'female' ? gender : undefined,
    rateMultiplier: rateMultiplier ?? undefined,
  }
}
