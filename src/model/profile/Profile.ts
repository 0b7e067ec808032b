import {
  boolean,
  fallback,
  type GenericSchema,
  type InferInput,
  type InferOutput,
  nullish,
  parse,
  pipe,
  transform,
} from 'valibot'
import { logWarning } from '#/base/log'
import { record, textForm, wholeNumberForm } from '#/base/schema'
import { smartHostSchema } from '#/data/network/SmartHost'
import { appConfigInfoSchema } from '#/model/config/AppConfigInfoData'
import type { Site } from '#/model/config/Site'
import { devModeProfileSchema } from './DevModeProfile'
import { dictModeProfileSchema } from './DictModeProfile'
import { userSchema } from './User'

/** The form in which a profile is stored. Older ones are read as well, and keep their number. */
export const storageVersion = 3

/** A damaged value costs only itself: it counts as missing. */
function part<Schema extends GenericSchema, Missing extends InferInput<Schema> | null>(
  schema: Schema,
  missing: Missing,
) {
  const complete = nullish(schema, missing)
  return fallback(complete, (dataset) => {
    logWarning(`A value of the profile is unreadable: no ${dataset?.issues?.[0]?.expected}`)
    return parse(complete, undefined)
  })
}

/** What this installation remembers of itself, apart from the learner's work. */
export type Profile = InferOutput<ReturnType<typeof profileSchema>>
export const profileSchema = (site: Site) =>
  record({
    storageVersionCode: pipe(
      wholeNumberForm,
      transform((code) => code ?? storageVersion),
    ),
    /** The key to the API: the learner's or, while nobody is signed in, the device's own. */
    token: textForm,
    /** True until the first run has been gone through. */
    isFirstOpen: part(boolean(), true),
    user: part(userSchema, null),
    appConfigInfo: part(appConfigInfoSchema(site), {}),
    /** The version of the app in which the first run ended. */
    version: textForm,
    /** When an upgrade was last offered, in milliseconds since 1970. */
    showUpdateAppTime: wholeNumberForm,
    pushTagId: textForm,
    /** The last sign-in, remembered beyond the sign-out. */
    latestLoggedInUsername: textForm,
    latestLoggedInEmail: textForm,
    themeMode: textForm,
    devModeProfile: part(devModeProfileSchema, {}),
    dictModeProfile: part(dictModeProfileSchema, {}),
    /** Null until a host was chosen for its speed. */
    smartHost: part(smartHostSchema, null),
  })
