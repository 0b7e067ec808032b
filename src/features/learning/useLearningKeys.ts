import { useEffect, useState } from 'react'
import { useLatest, useService } from '#/base/react'
import { learningResults } from '#/model/learning/LearningStatus'
import type { WordLearningSession } from '#/model/learning/WordLearningSession'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { useIsOnTop } from '#/ui/navigator'

const names: Readonly<Record<string, string>> = { k: 'ArrowRight', j: 'ArrowLeft', h: 'ArrowDown' }

/** Answers by a hardware keyboard. @returns whether the learner uses one. */
export function useLearningKeys(session: WordLearningSession): boolean {
  const player = useService(WordVoicePlayer)
  const isOnTop = useIsOnTop()
  const [isUsed, setUsed] = useState(false)

  /** @returns whether the key means something now. */
  const press = (key: string): boolean => {
    const { status, question } = session.state
    if (status === 'details') {
      if (key === 'Enter' || key === 'ArrowRight') session.goOn()
      else if (key === 'ArrowLeft' && session.canMarkWrong) session.markWrong()
      else return false
      return true
    }
    if (status !== 'asking' || !question) return false
    const { mode, task } = question
    if (key === ' ') void player.play(WordVoiceSource.fromText(task.word, { language: 'en-US' }))
    else if (mode === 'multipleChoice' && /^[1-4]$/.test(key)) session.choose(Number(key) - 1)
    else if (mode !== 'traditional') return false
    else if (key === 'ArrowRight') session.answer(learningResults.correct)
    else if (key === 'ArrowLeft') session.answer(learningResults.wrong)
    else if (key === 'ArrowDown' && task.type === 'review') session.answer(learningResults.partly)
    else return false
    return true
  }

  const handleKey = useLatest((event: KeyboardEvent) => {
    const { status, question } = session.state
    const isTyping = question?.mode === 'typing' && status !== 'details'
    const isBrowsers = event.ctrlKey || event.altKey || event.metaKey || event.repeat || event.defaultPrevented
    if (isTyping || isBrowsers || !isOnTop()) return
    setUsed(true)
    // These two press the focused button already.
    const isPress = event.key === 'Enter' || event.key === ' '
    if (isPress && event.target instanceof Element && event.target.closest('button, [data-index]')) return
    if (press(names[event.key.toLowerCase()] ?? event.key)) event.preventDefault()
  })
  useEffect(() => {
    const listen = (event: KeyboardEvent) => handleKey.current(event)
    document.addEventListener('keydown', listen)
    return () => document.removeEventListener('keydown', listen)
  }, [handleKey])
  return isUsed
}
