import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

export { DeveloperButton } from './DeveloperButton'

const LogPage = lazyPage(() => import('./LogPage'), 'LogPage')

export const developerRoutes: Routes = {
  '/log': () => createElement(LogPage),
}

if (import.meta.env.DEV) {
  const ComponentsPage = lazyPage(() => import('./ComponentsPage'), 'ComponentsPage')
  Object.assign(developerRoutes, { '/components': () => createElement(ComponentsPage) })
}
