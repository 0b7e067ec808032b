import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const WebViewPage = lazyPage(() => import('./WebViewPage'), 'WebViewPage')

export const webRoutes: Routes = {
  /** What the route doesn't say, the query of the address may. */
  '/web': (parameters) => {
    const url = parameters.getText('url') ?? ''
    const own = URL.canParse(url) ? new URL(url).searchParams : undefined
    const get = (name: string) => parameters.getText(name) ?? own?.get(name) ?? undefined
    return createElement(WebViewPage, {
      url,
      title: get('title') ?? '',
      showTitle: get('showTitle') !== 'false',
      javascriptEnable: get('javascriptEnable') !== 'false',
      redirectScheme: get('redirectScheme'),
      redirectHost: get('redirectHost'),
    })
  },
}
