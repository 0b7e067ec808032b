import { useState } from 'react'
import { Clock } from '#/base/Clock'
import { useLatest, useServices } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SpokenWords } from '#/model/typing/SpokenWords'
import { TypingAudioService } from '#/model/typing/TypingAudioService'
import { type TypingRun, WordTypingController } from '#/model/typing/WordTypingController'
import { WordRepository } from '#/model/words/WordRepository'
import { Navigator, useRoute } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'

interface WordTypingOptions extends Omit<TypingRun, 'onConsecutiveErrors'> {
  /** Whether each word is spoken when it comes into sight, and again after a mistake. */
  readonly playWordAudio?: boolean
  /** Where advice comes up, in pixels below the page's bar: not on what is being typed. */
  readonly adviceOffset?: number
}

/**
 * A run for `WordTypingWidget`, which begins at the first key or with `run.start()`. What is typed is settled once; the
 * callbacks may change.
 */
export function useWordTyping(options: WordTypingOptions): WordTypingController {
  const { get } = useServices()
  const sprintf = useSprintf()
  const { id } = useRoute()
  const latest = useLatest({ options, sprintf })
  const [run] = useState(() => {
    const sounds = get(TypingAudioService)
    sounds.preload()
    const spokenWords = get(SpokenWords)
    const voice = {
      speak: (word: string) => {
        // The learner may have left while a mistake beeped, or right after the last letter of a word.
        if (get(Navigator).stack.some((route) => route.id === id)) spokenWords.speak(word)
      },
      preload: (words: readonly string[]) => spokenWords.preload(words),
    }
    const callbacks: Partial<TypingRun> = {
      onComplete: () => latest.current.options.onComplete?.(),
      onWordComplete: (...word) => latest.current.options.onWordComplete?.(...word),
      onAttemptEvidence: (evidence) => latest.current.options.onAttemptEvidence?.(evidence),
      onIndexChanged: (index) => latest.current.options.onIndexChanged?.(index),
      onConsecutiveErrors: (longPressHintEnabled) => {
        const { sprintf } = latest.current
        const advice = longPressHintEnabled
          ? sprintf('long_press_word_to_show_hint')
          : sprintf('enable_long_press_hint_in_settings')
        get(Toasts).showToast(advice, { align: 'top', offset: latest.current.options.adviceOffset ?? 75 })
      },
    }
    return new WordTypingController(
      { ...options, ...callbacks },
      {
        clock: get(Clock),
        words: get(WordRepository),
        sounds,
        voice: options.playWordAudio === false ? undefined : voice,
      },
    )
  })
  return run
}
