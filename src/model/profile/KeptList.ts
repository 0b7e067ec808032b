import type { GenericSchema, InferOutput } from 'valibot'
import { read, readableOnes } from '#/base/schema'
import type { Preferences } from '#/platform/Preferences'

/** A list as the server told it last, for a start without a network. */
export class KeptList<Schema extends GenericSchema> {
  constructor(
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson'>,
    private readonly key: string,
    private readonly schema: Schema,
  ) {}

  /** Empty when there is none. */
  read(): readonly InferOutput<Schema>[] {
    const kept = read(readableOnes(this.schema), this.preferences.getJson(this.key))
    return kept.ok ? kept.value : []
  }

  keep(items: readonly InferOutput<Schema>[]) {
    this.preferences.setJson(this.key, items)
  }
}
