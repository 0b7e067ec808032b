import { Clock } from '#/base/Clock'
import { compareVersion } from '#/base/compareVersion'
import { isToday } from '#/base/dates/calendar'
import type { Services } from '#/base/Services'
import { AppConfigRepository } from '#/model/config/AppConfigRepository'
import { AppPackageInfo } from '#/model/config/AppPackageInfo'
import type { AppVersionInfoModel } from '#/model/config/AppVersionInfoModel'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { CrashReports } from '#/model/telemetry/CrashReports'

/** A newer version of the app, as it is offered to the learner. */
export interface Update {
  readonly address: string
  /** Of the package; null when the server doesn't tell. */
  readonly sha256: string | null
  readonly title: string
  readonly versionName: string
  /** What is new, as Markdown. */
  readonly details: string
  /** The app can't be used any longer without it. */
  readonly isForced: boolean
}

const forced = 2
const wholeNumber = (text: string | null) => (text && /^\d+$/.test(text.trim()) ? Number(text) : Number.NaN)

export const isPackage = (address: string) => address.toLowerCase().endsWith('.apk')

/** A page may lie anywhere, but nobody may exchange a package on its way. */
export function isValidUpdateUrl(text: string): boolean {
  const address = text.trim()
  if (!/^https?:\/\/[^/]/i.test(address) || !URL.canParse(address)) return false
  return !isPackage(address) || new URL(address).protocol === 'https:'
}

/** Compares the app with the newest version that the server tells of. */
export class AppUpgrade {
  static make = ({ get }: Services) =>
    new AppUpgrade(AppPackageInfo, get(ProfileStore), get(AppConfigRepository), get(CrashReports), get(Clock))

  constructor(
    private readonly app: { readonly appVersion: string; readonly buildNumber: string },
    private readonly profile: Pick<ProfileStore, 'state' | 'change'>,
    private readonly repository: Pick<AppConfigRepository, 'getAppConfigInfo'>,
    private readonly reports: Pick<CrashReports, 'addBreadcrumb'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  /**
   * The update to offer, or why there is none; nothing when the server tells of no version, or when an update was offered
   * today already.
   *
   * @param isDriving the learner has asked for it: the answer is fresh, and may be the same as before.
   */
  async check({ isDriving = false } = {}): Promise<Update | 'latest' | 'unavailable' | undefined> {
    const known = isDriving ? null : this.profile.state.appConfigInfo.appVersionInfo
    const info = known ?? (await this.repository.getAppConfigInfo({ showError: isDriving }))?.appVersionInfo
    if (!info?.buildNumber) return undefined
    if (!this.#isNewer(info)) return 'latest'

    const address = info.androidUrl?.trim() ?? ''
    const isForced = info.upgradeType === forced
    if (!isValidUpdateUrl(address)) {
      const { versionName, buildNumber, androidBuildNumber, iosBuildNumber } = info
      const versions = { versionName, buildNumber, androidBuildNumber, iosBuildNumber }
      const facts = { platform: 'android', isDriving, isForce: isForced, ...versions }
      void this.reports.addBreadcrumb('app_upgrader', 'missing_update_url', facts)
      return 'unavailable'
    }
    if (!isDriving && !isForced) {
      const now = this.clock.now()
      if (isToday(this.profile.state.showUpdateAppTime, now)) return undefined
      await this.profile.change({ showUpdateAppTime: now })
    }
    return {
      address,
      sha256: info.androidSha256?.trim().toLowerCase() || null,
      title: info.title?.trim() ?? '',
      versionName: info.versionName?.trim() ?? '',
      details: info.details?.trim() ?? '',
      isForced,
    }
  }

  #isNewer({ androidBuildNumber, buildNumber, versionName }: AppVersionInfoModel): boolean {
    return (
      wholeNumber(androidBuildNumber ?? buildNumber) > wholeNumber(this.app.buildNumber) ||
      (Boolean(versionName) && compareVersion(versionName ?? '', this.app.appVersion) === 1)
    )
  }
}
