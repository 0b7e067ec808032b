import { type JsonObject, readBoolean, readTextForm } from '#/base/json'

/** The developer's switches as they are kept. What they amount to, `DevMode` says. */
export interface DevModeProfile {
  readonly devModeEnable: boolean
  readonly proxyEnable: boolean
  readonly proxyHostname: string | null
  readonly proxyPort: string | null
  readonly testServerEnable: boolean
  /** A bare host or a whole address. */
  readonly testServer: string | null
  readonly showFloatingButton: boolean
}

export const DevModeProfile = {
  fromJson: (json: JsonObject): DevModeProfile => ({
    devModeEnable: readBoolean(json, 'devModeEnable') ?? false,
    proxyEnable: readBoolean(json, 'proxyEnable') ?? false,
    proxyHostname: readTextForm(json, 'proxyHostname'),
    proxyPort: readTextForm(json, 'proxyPort'),
    testServerEnable: readBoolean(json, 'testServerEnable') ?? false,
    testServer: readTextForm(json, 'testServer'),
    showFloatingButton: readBoolean(json, 'showFloatingButton') ?? false,
  }),
}
