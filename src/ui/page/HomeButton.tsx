import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import { Navigator } from '#/ui/navigator'

/** The way on from a page that has nothing to show. */
export function HomeButton() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  return <Button onClick={() => navigator.popToRouteOrNavigate()}>{sprintf('Back to home')}</Button>
}
