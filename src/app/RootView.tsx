import { DeveloperPlace } from '#/features/developer'
import { MiniPlayerPlace } from '#/features/miniplayer'
import { NavigatorView, RouteBoundary } from '#/ui/navigator'
import { ToastHost } from '#/ui/toast'
import { VisualLayer } from '#/ui/visual'
import { BrokenPage } from './BrokenPage'

/** Everything on the screen, from the bottom to the top. */
export function RootView() {
  return (
    <RouteBoundary fallback={() => <BrokenPage />}>
      <NavigatorView brokenPage={(error) => <BrokenPage error={error} hasWayBack />} />
      <VisualLayer />
      <MiniPlayerPlace />
      <DeveloperPlace />
      <ToastHost />
    </RouteBoundary>
  )
}
