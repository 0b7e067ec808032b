import type { Services } from '#/base/Services'
import { RemoteConfig } from '#/model/config/RemoteConfig'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Device } from '#/platform/Device'

/** What happens each time the learner comes to the app and leaves it. */
export function followLifecycle(services: Services) {
  const remoteConfig = services.get(RemoteConfig)
  remoteConfig.onSwitchToForeground()
  services.get(Device).onState((state) => {
    if (state === 'resumed') remoteConfig.onSwitchToForeground()
    if (state === 'paused') {
      void services.get(ProfileStore).saveProfile()
      remoteConfig.onSwitchToBackground()
    }
  })
}
