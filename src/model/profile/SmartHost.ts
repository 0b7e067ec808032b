import { type JsonObject, readText } from '#/base/json'

/** The domain whose services answer fastest from here. */
export interface SmartHost {
  /** "CN" or "US". */
  readonly country: string | null
  readonly host: string | null
}

export const SmartHost = {
  fromJson: (json: JsonObject): SmartHost => ({
    country: readText(json, 'country'),
    host: readText(json, 'host')?.replace(/^api\./, '') ?? null, // earlier versions kept the API's whole host
  }),
}
