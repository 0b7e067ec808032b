import type { Services } from '#/base/Services'
import { FileDownloadManager } from '#/data/downloads/FileDownloadManager'
import { NetworkManager } from '#/data/network/NetworkManager'
import { RemoteConfig } from '#/model/config/RemoteConfig'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Device } from '#/platform/Device'

/** Starts what follows the learner and the network, and tells it when the learner comes to the app and leaves it. */
export function followLifecycle(services: Services) {
  const remoteConfig = services.get(RemoteConfig)
  const network = services.get(NetworkManager)
  network.init()
  services.get(FileDownloadManager).initialize()
  remoteConfig.onSwitchToForeground()
  services.get(Device).onState((state) => {
    network.handleAppLifecycleState(state)
    if (state === 'resumed') remoteConfig.onSwitchToForeground()
    if (state === 'paused') {
      void services.get(ProfileStore).saveProfile()
      remoteConfig.onSwitchToBackground()
    }
  })
}
