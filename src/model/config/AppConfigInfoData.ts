import { type JsonObject, readObject, readObjects, readText } from '#/base/json'
import { AppVersionInfoModel } from './AppVersionInfoModel'
import { Feedback } from './Feedback'
import { FileVersionInfoConfig } from './FileVersionInfo'
import { ServerConfig } from './ServerConfig'
import { getFileHosts, type Site } from './Site'

/** What the server tells every installation: its settings, the newest versions, and how to reach the makers. */
export interface AppConfigInfoData {
  readonly userProtocolUrl: string
  readonly privacyPolicyUrl: string
  readonly appVersionInfo: AppVersionInfoModel | null
  readonly serverConfig: ServerConfig
  readonly fileVersionInfo: FileVersionInfoConfig
  readonly feedBack: readonly Feedback[] | null
}

export const AppConfigInfoData = {
  /** Fails when a value is of the wrong kind. */
  fromJson(json: JsonObject, site: Site): AppConfigInfoData {
    const hosts = getFileHosts(site)
    const config = completeAddresses(json, {
      '/assets-host/dictionary': hosts.resources,
      '/assets-host': hosts.assets,
      '': site.origin,
    })
    const version = readObject(config, 'appVersionInfo')
    const files = readObject(config, 'fileVersionInfo')
    return {
      userProtocolUrl: readText(config, 'userProtocolUrl') ?? `${hosts.pages}/user_protocol.html`,
      privacyPolicyUrl: readText(config, 'privacyPolicyUrl') ?? `${hosts.pages}/privacy.html`,
      appVersionInfo: version && AppVersionInfoModel.fromJson(version),
      serverConfig: ServerConfig.fromJson(readObject(config, 'serverConfig') ?? { audioUrl: hosts.assets }),
      fileVersionInfo: files ? FileVersionInfoConfig.fromJson(files) : FileVersionInfoConfig.fromDef(hosts.resources),
      feedBack: readObjects(config, 'feedBack')?.map(Feedback.fromJson) ?? null,
    }
  },

  fromDef: (site: Site): AppConfigInfoData => AppConfigInfoData.fromJson({}, site),
}

/** All but `giftButtonUrl`, which may be a route of the app. */
const addressKeys = [
  'userProtocolUrl',
  'privacyPolicyUrl',
  'audioUrl',
  'url',
  'androidUrl',
  'fullUrl',
  'qrUrl',
  'qr_url',
]

/**
 * A configuration may leave the host out ("/assets-host"). Players, downloads and other apps need whole addresses, so it
 * is put in here, once for all of them.
 *
 * @param hosts by the beginnings of such addresses, the longest first.
 */
function completeAddresses(json: JsonObject, hosts: Readonly<Record<string, string>>): JsonObject {
  return JSON.parse(JSON.stringify(json), (key, value) => {
    if (!addressKeys.includes(key) || typeof value !== 'string' || !value.startsWith('/')) return value
    const [start = '', host = ''] = Object.entries(hosts).find(([start]) => value.startsWith(start)) ?? []
    return host + value.slice(start.length)
  })
}
