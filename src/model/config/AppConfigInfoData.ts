import { type InferOutput, nullish, parse, pipe, string, transform } from 'valibot'
import type { JsonObject } from '#/base/json'
import { jsonObject, list, maybe, record } from '#/base/schema'
import { appVersionInfoSchema } from './AppVersionInfoModel'
import { feedbackSchema } from './Feedback'
import { fileVersionInfoConfigSchema, usualFiles } from './FileVersionInfo'
import { serverConfigSchema } from './ServerConfig'
import { getFileHosts, type Site } from './Site'

/** What the server tells every installation: its settings, the newest versions, and how to reach the makers. */
export type AppConfigInfoData = InferOutput<ReturnType<typeof appConfigInfoSchema>>
export function appConfigInfoSchema(site: Site) {
  const hosts = getFileHosts(site)
  const places = { '/assets-host/dictionary': hosts.resources, '/assets-host': hosts.assets, '': site.origin }
  return pipe(
    jsonObject,
    transform((json) => completeAddresses(json, places)),
    record({
      userProtocolUrl: nullish(string(), `${hosts.pages}/user_protocol.html`),
      privacyPolicyUrl: nullish(string(), `${hosts.pages}/privacy.html`),
      appVersionInfo: maybe(appVersionInfoSchema),
      serverConfig: nullish(serverConfigSchema, { audioUrl: hosts.assets }),
      fileVersionInfo: nullish(fileVersionInfoConfigSchema, usualFiles(hosts.resources)),
      feedBack: maybe(list(feedbackSchema)),
    }),
  )
}

/** What holds as long as no server has told anything. */
export const usualConfigInfo = (site: Site): AppConfigInfoData => parse(appConfigInfoSchema(site), {})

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
