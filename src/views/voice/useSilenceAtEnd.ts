import { useEffect } from 'react'
import { useService } from '#/base/react'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { useRoute } from '#/ui/navigator'

/** For pages that speak: what is being said, or fetched to be said, ends when the learner leaves. */
export function useSilenceAtEnd() {
  const player = useService(WordVoicePlayer)
  const { isLeaving } = useRoute()
  // Not again when it has moved out of sight: by then another page may speak.
  useEffect(() => (isLeaving ? undefined : () => player.stop()), [player, isLeaving])
}
