import { useEffect } from 'react'
import { useService } from '#/base/react'
import { Device } from '#/platform/Device'

/** Sends records that wait when the learner leaves the app or the page. */
export function useSentRecords(records: { send(): Promise<boolean> }) {
  const device = useService(Device)
  useEffect(() => {
    const stopListening = device.onState((state) => state === 'paused' && void records.send())
    return () => {
      stopListening()
      void records.send()
    }
  }, [device, records])
}
