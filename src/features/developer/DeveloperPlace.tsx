import { type ComponentType, useEffect, useState } from 'react'
import { logHandle } from '#/base/log'
import { useService, useStore } from '#/base/react'
import { DevMode } from '#/model/profile/DevMode'

/** The floating button of developers, whose code nobody else fetches. */
export function DeveloperPlace() {
  const devMode = useService(DevMode)
  const isShown = useStore(devMode, () => devMode.showFloatingButton)
  const [Button, setButton] = useState<ComponentType>()
  useEffect(() => {
    if (!isShown) return
    import('./DeveloperButton').then(
      ({ DeveloperButton }) => setButton(() => DeveloperButton),
      (exception) => logHandle(exception, 'The floating button is missing'), // the script couldn't be loaded
    )
  }, [isShown])
  return isShown && Button && <Button />
}
