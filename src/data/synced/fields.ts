import { check, fallback, nullish, pipe, string, transform, unknown } from 'valibot'
import { maybe } from '#/base/schema'

/** A time as the backend writes it, to the microsecond. It stays a text, since a `Date` would lose the last digits. */
export const time = pipe(
  string(),
  check((text) => !Number.isNaN(Date.parse(text))),
)

/** Null also when it is unreadable. */
export const maybeTime = fallback(maybe(time), null)

/** When the record was made, unless it says so itself. */
export const newTime = nullish(time, () => new Date().toISOString())

export const newId = nullish(string(), () => crypto.randomUUID())

/** The backend has the value itself, this device its JSON text. */
export const jsonText = pipe(
  unknown(),
  transform((value) => (typeof value === 'string' ? value : JSON.stringify(value ?? null))),
)
