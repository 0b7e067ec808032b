import type { Services } from '#/base/Services'
import { FileDownloadManager } from '#/data/downloads/FileDownloadManager'
import { NetworkManager } from '#/data/network/NetworkManager'
import { SocketManager } from '#/data/socket/SocketManager'
import { LocaleProvider } from '#/i18n/LocaleProvider'
import { AppDeviceInfo } from '#/model/config/AppDeviceInfo'
import { RemoteConfig } from '#/model/config/RemoteConfig'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { UserProvider } from '#/model/session/UserProvider'
import { StudySessionService } from '#/model/study/StudySessionService'
import { Device } from '#/platform/Device'
import { Preferences } from '#/platform/Preferences'

/** Starts what follows the learner and the network, and tells it when the learner comes to the app and leaves it. */
export function followLifecycle(services: Services) {
  const remoteConfig = services.get(RemoteConfig)
  const network = services.get(NetworkManager)
  const profile = services.get(ProfileStore)
  const socket = services.get(SocketManager)
  profile.subscribe(() => socket.followSession())
  // After a first start without a network, the device still has to get its account.
  network.onNetwork((kind) => {
    if (kind !== 'none' && !profile.state.token) void services.get(UserProvider).refreshToken()
  })
  network.init()
  services.get(FileDownloadManager).initialize()
  remoteConfig.onSwitchToForeground()
  services.get(Device).onState((state) => {
    network.handleAppLifecycleState(state)
    if (state === 'resumed') {
      void services.get(AppDeviceInfo).init() // the learner may have travelled
      remoteConfig.onSwitchToForeground()
    }
    if (state === 'paused') remoteConfig.onSwitchToBackground()
    if (state === 'detached') services.get(StudySessionService).endSession() // a player may have gone on until now
  })
  services.get(Preferences).onChange((key) => {
    if (key === 'profile') void profile.load()
    if (key === 'locale') void services.get(LocaleProvider).follow()
  })
}
