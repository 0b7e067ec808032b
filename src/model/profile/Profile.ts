import { isJsonObject, type JsonObject, readBoolean, readIntegerForm, readTextForm } from '#/base/json'
import { logWarning } from '#/base/log'
import { AppConfigInfoData } from '#/model/config/AppConfigInfoData'
import type { Site } from '#/model/config/Site'
import { User } from '#/model/session/User'
import { DevModeProfile } from './DevModeProfile'
import { DictModeProfile } from './DictModeProfile'
import { SmartHost } from './SmartHost'

/** The form in which a profile is stored. Older ones are read as well, and keep their number. */
export const storageVersion = 3

/** What this installation remembers of itself, apart from the learner's work. */
export interface Profile {
  readonly storageVersionCode: number
  /** The key to the API: the learner's or, while nobody is signed in, the device's own. */
  readonly token: string | null
  /** True until the first run has been gone through. */
  readonly isFirstOpen: boolean
  readonly user: User | null
  readonly appConfigInfo: AppConfigInfoData
  /** The version of the app in which the first run ended. */
  readonly version: string | null
  /** When an upgrade was last offered, in milliseconds since 1970. */
  readonly showUpdateAppTime: number | null
  readonly pushTagId: string | null
  /** The last sign-in, remembered beyond the sign-out. */
  readonly latestLoggedInUsername: string | null
  readonly latestLoggedInEmail: string | null
  readonly themeMode: string | null
  readonly devModeProfile: DevModeProfile | null
  readonly dictModeProfile: DictModeProfile
  /** Null until a host was chosen for its speed. */
  readonly smartHost: SmartHost | null
}

export const Profile = {
  /** A damaged value costs only itself: it counts as missing. */
  fromJson(json: JsonObject, site: Site): Profile {
    function attempt<Value>(key: string, read: () => Value): Value | null {
      try {
        return read()
      } catch (exception) {
        logWarning(`The profile's "${key}" is unreadable`, { exception })
        return null
      }
    }
    function readPart<Part>(key: string, fromJson: (json: JsonObject) => Part): Part | null {
      const part = json[key]
      return isJsonObject(part) ? attempt(key, () => fromJson(part)) : null
    }
    return {
      storageVersionCode: readIntegerForm(json, 'storageVersionCode') ?? storageVersion,
      token: readTextForm(json, 'token'),
      isFirstOpen: attempt('isFirstOpen', () => readBoolean(json, 'isFirstOpen')) ?? true,
      user: readPart('user', User.fromJson),
      appConfigInfo:
        readPart('appConfigInfo', (part) => AppConfigInfoData.fromJson(part, site)) ?? AppConfigInfoData.fromDef(site),
      version: readTextForm(json, 'version'),
      showUpdateAppTime: readIntegerForm(json, 'showUpdateAppTime'),
      pushTagId: readTextForm(json, 'pushTagId'),
      latestLoggedInUsername: readTextForm(json, 'latestLoggedInUsername'),
      latestLoggedInEmail: readTextForm(json, 'latestLoggedInEmail'),
      themeMode: readTextForm(json, 'themeMode'),
      devModeProfile: readPart('devModeProfile', DevModeProfile.fromJson),
      dictModeProfile: readPart('dictModeProfile', DictModeProfile.fromJson) ?? DictModeProfile.fromJson({}),
      smartHost: readPart('smartHost', SmartHost.fromJson),
    }
  },

  fromDef: (site: Site): Profile => Profile.fromJson({}, site),
}
