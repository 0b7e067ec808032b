import {
  array,
  check,
  custom,
  type GenericSchema,
  getDotPath,
  type InferOutput,
  integer,
  nullish,
  number,
  type ObjectEntries,
  object,
  pipe,
  readonly,
  safeParse,
  string,
  transform,
  unknown,
} from 'valibot'
import { isJsonObject, type JsonObject } from './json'
import { logError } from './log'
import { type Outcome, refusal, success } from './Outcome'

/** valibot's own objects may be lists as well. */
export const jsonObject = { ...custom<JsonObject>(isJsonObject), expects: 'record' }

/**
 * Records from outside, each declared once: `const wordSchema = record({ id: string(), note: maybe(string()) })`, and its
 * type is `InferOutput<typeof wordSchema>`. A missing value and null are the same; a value of another kind makes the whole
 * record unreadable. Further kinds of values come from valibot itself.
 */
export const record = <Entries extends ObjectEntries>(entries: Entries) => pipe(jsonObject, object(entries), readonly())

export const list = <Item extends GenericSchema>(item: Item) => pipe(array(item), readonly())

/** A list of which only the readable items count; one damaged record doesn't cost the others. */
export const readableOnes = <Item extends GenericSchema>(item: Item) =>
  pipe(
    nullish(array(unknown()), []),
    transform((values): readonly InferOutput<Item>[] =>
      values.flatMap((value) => {
        const answer = read(item, value)
        if (!answer.ok) logError(`An item of a list is left out: ${answer.error}`)
        return answer.ok ? [answer.value] : []
      }),
    ),
  )

/** Null when the value is missing. */
export const maybe = <Schema extends GenericSchema>(schema: Schema) => nullish(schema, null)

export const wholeNumber = pipe(number(), integer())

/** A time that the phone has kept, in the form that servers want. Without a zone it is the phone's own. */
export const keptTime = pipe(
  string(),
  check((text) => !Number.isNaN(Date.parse(text))),
  transform((text) => new Date(text).toISOString()),
)

const toText = (value: unknown) => (value === null || typeof value === 'object' ? null : String(value))

/** A text that others write now as a text, now as a number. */
export const textForm = nullish(pipe(unknown(), transform(toText)), null)

/** A whole number that others write now as a number, now as a text. Null for anything else. */
export const wholeNumberForm = nullish(
  pipe(
    unknown(),
    transform((value) => {
      const text = toText(value)?.trim() ?? ''
      return /^[+-]?\d+$/.test(text) ? Number(text) : null
    }),
  ),
  null,
)

/** The record, or which of its values can't be read. The values themselves may be secret, so no message holds them. */
export function read<Schema extends GenericSchema>(schema: Schema, value: unknown): Outcome<InferOutput<Schema>> {
  const result = safeParse(schema, value)
  if (result.success) return success(result.output)
  return refusal(result.issues.map((issue) => `${getDotPath(issue) ?? 'it'} is no ${issue.expected}`).join(', '))
}
