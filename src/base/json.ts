export type JsonObject = Readonly<Record<string, unknown>>

export const isJsonObject = (value: unknown): value is JsonObject =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The value of a JSON text; nothing when that is null or the text is damaged. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text) ?? undefined
  } catch {
    return undefined
  }
}

/**
 * Readers of single values. A missing value and null are the same: null. A value of another kind is an error, so that a
 * damaged record is refused as a whole; the two readers of a `…Form` are for values that others write now as text, now
 * as a number.
 */
function reader<Value>(kind: string, fits: (value: unknown) => value is Value) {
  return (json: JsonObject, key: string): Value | null => {
    const value = json[key] ?? null
    if (value === null || fits(value)) return value
    throw new TypeError(`"${key}" is no ${kind}`)
  }
}

export const readText = reader('text', (value) => typeof value === 'string')
export const readBoolean = reader('boolean', (value) => typeof value === 'boolean')
export const readInteger = reader('whole number', (value): value is number => Number.isInteger(value))
export const readObject = reader('object', isJsonObject)
export const readList = reader('list', (value): value is readonly unknown[] => Array.isArray(value))
export const readObjects = reader('list of objects', (value): value is readonly JsonObject[] => {
  return Array.isArray(value) && value.every(isJsonObject)
})

/** For values that a record makes no sense without: `readRequired(readText, json, 'id')`. */
export function readRequired<Value>(
  read: (json: JsonObject, key: string) => Value | null,
  json: JsonObject,
  key: string,
): Value {
  const value = read(json, key)
  if (value === null) throw new TypeError(`"${key}" is missing`)
  return value
}

export function readTextForm(json: JsonObject, key: string): string | null {
  const value = json[key] ?? null
  return value === null || typeof value === 'object' ? null : String(value)
}

export function readIntegerForm(json: JsonObject, key: string): number | null {
  const text = readTextForm(json, key)?.trim() ?? ''
  return /^[+-]?\d+$/.test(text) ? Number(text) : null
}
