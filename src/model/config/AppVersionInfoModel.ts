import type { InferOutput } from 'valibot'
import { record, textForm, wholeNumberForm } from '#/base/schema'

/** The newest release of the app, and how it is offered. */
export type AppVersionInfoModel = InferOutput<typeof appVersionInfoSchema>
export const appVersionInfoSchema = record({
  versionName: textForm,
  buildNumber: textForm,
  androidBuildNumber: textForm,
  iosBuildNumber: textForm,
  upgradeType: wholeNumberForm,
  url: textForm,
  androidUrl: textForm,
  /** Of the package at `androidUrl`, in hexadecimal digits. */
  androidSha256: textForm,
  iosUrl: textForm,
  title: textForm,
  details: textForm,
})
