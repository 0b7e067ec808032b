import { buildNumber, version } from '#/base/settings'

/** The app as it names itself to the services. */
export const AppPackageInfo = {
  appName: 'Tavrino',
  bundleId: 'au.brinmoor.tavrino',
  appVersion: version,
  buildNumber,
} as const
