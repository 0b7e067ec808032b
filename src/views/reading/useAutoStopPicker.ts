import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { timerCloseOptions } from '#/model/reading/readingSettings'
import { Sheets } from '#/ui/sheet'

/** Asks after which time a player stops by itself. Gives the place in `timerCloseOptions`, or nothing. */
export function useAutoStopPicker(): (selected: number) => Promise<number | undefined> {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return (selected) => {
    const options = timerCloseOptions.map((minutes, value) => ({
      value,
      title: Number.isFinite(minutes) ? sprintf('%s minutes', minutes) : sprintf('None'),
    }))
    return sheets.showOptionsPicker({ title: sprintf('Auto-Stop'), options, selected })
  }
}
