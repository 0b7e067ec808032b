import { type JsonObject, readIntegerForm, readTextForm } from '#/base/json'

/** The newest release of the app, and how it is offered. */
export interface AppVersionInfoModel {
  readonly versionName: string | null
  readonly buildNumber: string | null
  readonly androidBuildNumber: string | null
  readonly iosBuildNumber: string | null
  readonly upgradeType: number | null
  readonly url: string | null
  readonly androidUrl: string | null
  readonly iosUrl: string | null
  readonly title: string | null
  readonly details: string | null
}

export const AppVersionInfoModel = {
  fromJson: (json: JsonObject): AppVersionInfoModel => ({
    versionName: readTextForm(json, 'versionName'),
    buildNumber: readTextForm(json, 'buildNumber'),
    androidBuildNumber: readTextForm(json, 'androidBuildNumber'),
    iosBuildNumber: readTextForm(json, 'iosBuildNumber'),
    upgradeType: readIntegerForm(json, 'upgradeType'),
    url: readTextForm(json, 'url'),
    androidUrl: readTextForm(json, 'androidUrl'),
    iosUrl: readTextForm(json, 'iosUrl'),
    title: readTextForm(json, 'title'),
    details: readTextForm(json, 'details'),
  }),
}
