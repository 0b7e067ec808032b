import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { StudySessionService } from '#/model/studytime/StudySessionService'
import { type AppState, Device } from '#/platform/Device'
import { renderStack } from '#/ui/testing/renderStack'
import { useStudySession } from './useStudySession'

function Lesson({ bookId }: { bookId?: string }) {
  useStudySession('word_memorize', bookId, 'word')
  return 'Lesson'
}

test('counts only while the learner can see the page and there is something to learn', async () => {
  const { navigator, services, clock } = await renderStack('Home')
  const listeners = new Set<() => void>()
  const device = {
    state: 'resumed' as AppState,
    onState(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  const turnTo = (state: AppState) => {
    device.state = state
    for (const listener of listeners) listener()
  }
  const service = new StudySessionService({ add: async () => {}, note: () => {} }, { state: { id: undefined } }, clock)
  services.add(Device, () => device as unknown as Device).add(StudySessionService, () => service)
  const isCounting = (is: boolean) => expect.poll(() => service.currentSessionId !== undefined).toBe(is)

  navigator.open({ content: <Lesson /> }) // still loading
  const lesson = navigator.open({ content: <Lesson bookId="book" /> })
  await isCounting(true)
  const menu = navigator.open({ kind: 'popup', content: 'Menu' })
  await isCounting(false)
  menu.close()
  await isCounting(true)
  turnTo('paused')
  await isCounting(false)
  turnTo('resumed')
  await isCounting(true)
  const other = service.startSession('chat', 'coach', 'chat')
  lesson.close()
  navigator.forget(lesson.id)
  await expect.poll(() => page.getByText('Lesson').elements()).toHaveLength(1)
  expect(service.currentSessionId).toBe(other)
})
