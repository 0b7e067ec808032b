import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const AgentPage = lazyPage(() => import('./AgentPage'), 'AgentPage')
const ChatDetailPage = lazyPage(() => import('./ChatDetailPage'), 'ChatDetailPage')

export const coachRoutes: Routes = {
  '/coach': () => createElement(AgentPage),
  '/coach/chat': (parameters) => createElement(ChatDetailPage, { peerId: parameters.get('id') ?? 'COACH' }),
}
