import { logHandle } from '#/base/log'
import { useBusy, useService, useServices } from '#/base/react'
import { Navigator, useIsOnTop } from '#/ui/navigator'

/** Opens the conversation with the coach. Who hasn't met the coach yet says first who it shall be. */
export function useStartChat() {
  const services = useServices()
  const navigator = useService(Navigator)
  const isOnTop = useIsOnTop()
  const [isFinding, whileFinding] = useBusy()

  const findAddress = async () => {
    const { ChatAgentProvider } = await import('#/model/chat/ChatAgentProvider')
    const agents = services.get(ChatAgentProvider)
    if (!agents.coachChatAgent?.dialogue) await agents.refreshData() // another phone may have met the coach
    const dialogue = agents.coachChatAgent?.dialogue
    return dialogue ? `/coach/chat?id=${dialogue.userId}` : '/coach'
  }
  const startChat = async () => {
    const found = findAddress().catch((exception) => {
      logHandle(exception, 'The coach is out of reach')
      return '/coach' // which says so, and tries again
    })
    const address = await whileFinding(found)
    if (isOnTop()) void navigator.navigateTo(address)
  }
  return { startChat, isFinding }
}
