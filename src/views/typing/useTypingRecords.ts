import { useService } from '#/base/react'
import { TypingRecords } from '#/model/typing/TypingRecords'
import { useSentRecords } from './useSentRecords'

/** Keeps finished words, and sends them when the learner leaves the app or the page. */
export function useTypingRecords(): Pick<TypingRecords, 'add'> {
  const records = useService(TypingRecords)
  useSentRecords(records)
  return records
}
