import { DeveloperButton } from '#/features/developer'
import { NavigatorView } from '#/ui/navigator'
import { ToastHost } from '#/ui/toast'

/** Everything on the screen, from the bottom to the top. */
export function RootView() {
  return (
    <>
      <NavigatorView />
      <DeveloperButton />
      <ToastHost />
    </>
  )
}
