import { type InferOutput, pipe, string, transform } from 'valibot'
import { maybe, record } from '#/base/schema'

/** The domain whose services answer fastest from here. */
export type SmartHost = InferOutput<typeof smartHostSchema>
export const smartHostSchema = record({
  /** "CN" or "US". */
  country: maybe(string()),
  host: maybe(
    pipe(
      string(),
      transform((host) => host.replace(/^api\./, '')), // earlier versions kept the API's whole host
    ),
  ),
})

export const SmartHost = {
  of: (domain: string): SmartHost => ({ host: domain, country: domain.toLowerCase().endsWith('.cn') ? 'CN' : 'US' }),
}
