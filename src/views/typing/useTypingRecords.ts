import { useEffect } from 'react'
import { useService } from '#/base/react'
import { TypingRecords } from '#/model/typing/TypingRecords'
import { Device } from '#/platform/Device'

/** Keeps finished words, and sends them when the learner leaves the app or the page. */
export function useTypingRecords(): Pick<TypingRecords, 'add'> {
  const records = useService(TypingRecords)
  const device = useService(Device)
  useEffect(() => {
    const stopListening = device.onState((state) => state === 'paused' && void records.send())
    return () => {
      stopListening()
      void records.send()
    }
  }, [device, records])
  return records
}
