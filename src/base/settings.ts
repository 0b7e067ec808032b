import type { Settings } from '#settings'

declare const __SETTINGS__: Settings
declare const __VERSION__: string
declare const __BUILD_NUMBER__: string

/** What the build was told: see `settings.ts` beside `package.json`. */
export const settings: Settings = __SETTINGS__
export const version: string = __VERSION__
export const buildNumber: string = __BUILD_NUMBER__
