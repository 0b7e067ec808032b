import { type InferOutput, string } from 'valibot'
import { maybe, record } from '#/base/schema'

/** Who made an article or a library. */
export type Author = InferOutput<typeof authorSchema>
export const authorSchema = record({ id: string(), name: maybe(string()), avatar: maybe(string()) })
