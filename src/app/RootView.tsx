import { DeveloperPlace } from '#/features/developer'
import { MiniPlayerPlace } from '#/features/miniplayer'
import { NavigatorView } from '#/ui/navigator'
import { ToastHost } from '#/ui/toast'
import { VisualLayer } from '#/ui/visual'
import { BrokenPage } from './BrokenPage'

/** Everything on the screen, from the bottom to the top. */
export function RootView() {
  return (
    <>
      <NavigatorView brokenPage={<BrokenPage />} />
      <VisualLayer />
      <MiniPlayerPlace />
      <DeveloperPlace />
      <ToastHost />
    </>
  )
}
