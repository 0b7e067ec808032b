import { compareVersion } from '#/base/compareVersion'

/** Whether an iPhone's system is one that knows passkeys. */
export const isVersionGreaterThanOrEqual = (version: string) => compareVersion(version, '16.0.0') >= 0
