/*
 * Sets up the navigator, toasts and localizations by hand, opens the given page as the first route
 * and renders the views that draw them. The caller gets back the very instances that the views
 * use, so a test can open further routes or show toasts from outside.
 */
import type { ReactNode } from 'react'
import { render } from 'vitest-browser-react'
import { FakeClock } from '#/base/Clock'
import { ServicesContext } from '#/base/react'
import { Services } from '#/base/Services'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { GlobalRouteObserver, Navigator, NavigatorView } from '#/ui/navigator'
import { ToastHost, Toasts } from '#/ui/toast'
import { VisualLayer } from '#/ui/visual'

/** For tests: a page on a phone's screen, with the services that shared components use. English only. */
export async function renderStack(page: ReactNode) {
  // The toasts count their time on this clock, so they leave only when a test advances it.
  const clock = new FakeClock()
  const observer = new GlobalRouteObserver()
  const navigator = new Navigator({ follow: () => {}, onBack: () => () => {} }, () => null, [observer])
  const services = new Services()
    .add(AppLocalizations, () => new AppLocalizations(async () => '{}'))
    .add(GlobalRouteObserver, () => observer)
    .add(Navigator, () => navigator)
    .add(Toasts, () => new Toasts(clock))
  navigator.open({ content: page })
  const screen = await render(
    <ServicesContext value={services}>
      <div id="app">
        <NavigatorView />
        <VisualLayer />
        <ToastHost />
      </div>
    </ServicesContext>,
  )
  return { screen, navigator, services, clock }
}
