import { useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { useRoute } from '#/ui/navigator'

/** For pages that speak: what they began to say, or to fetch for it, ends when the learner leaves. */
export function useSilenceAtEnd() {
  const player = useService(WordVoicePlayer)
  const { isLeaving } = useRoute()
  const [before] = useState(() => player.moment)
  useEffect(() => {
    // Not again when it has moved out of sight: by then another page may speak.
    return isLeaving ? undefined : () => player.stopSince(before)
  }, [player, before, isLeaving])
}
