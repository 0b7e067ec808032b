/*
 * Builds the schema for one page of records, in which an unreadable page or total becomes null
 * instead of failing the whole answer.
 */
import { boolean, fallback, type GenericSchema, type InferOutput, number } from 'valibot'
import { maybe, readableOnes, record } from '#/base/schema'

/** One page of a list API: `http.ask('/bff/api/v1/notifications', dataList(notificationSchema))`. */
export const dataList = <Item extends GenericSchema>(item: Item) =>
  record({
    records: readableOnes(item),
    page: fallback(maybe(record({ isHaveNext: fallback(boolean(), false) })), null),
    totalCount: fallback(maybe(number()), null),
  })

/**
 * ReturnType loses the item's type, so records is typed anew.
 */
export interface DataList<Item> extends Omit<InferOutput<ReturnType<typeof dataList>>, 'records'> {
  readonly records: readonly Item[]
}
