import { boolean, type InferOutput, nullish } from 'valibot'
import { record, textForm } from '#/base/schema'

const off = nullish(boolean(), false)

/** The developer's switches as they are kept. What they amount to, `DevMode` says. */
export type DevModeProfile = InferOutput<typeof devModeProfileSchema>
export const devModeProfileSchema = record({
  devModeEnable: off,
  proxyEnable: off,
  proxyHostname: textForm,
  proxyPort: textForm,
  testServerEnable: off,
  /** A bare host or a whole address. */
  testServer: textForm,
  showFloatingButton: off,
})
