import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { ItemTile } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'

interface HideSettingsProps<Mode extends string> {
  /** All modes in their order. */
  titles: Readonly<Record<Mode, TextKey>>
  mode: Mode
  onModeChange: (mode: Mode) => void
  longPressHintEnabled: boolean
  onLongPressHintChange: (isOn: boolean) => void
}

/** The rows that say which letters a dictation hides, and whether a long press shows them. */
export function HideSettings<Mode extends string>({ titles, mode, ...settings }: HideSettingsProps<Mode>) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const chooseMode = async () => {
    const options = (Object.keys(titles) as Mode[]).map((value) => ({ value, title: sprintf(titles[value]) }))
    const chosen = await sheets.showOptionsPicker({ title: sprintf('Typing Method'), options, selected: mode })
    if (chosen) settings.onModeChange(chosen)
  }
  return (
    <>
      <ItemTile
        type="switchItem"
        title={sprintf('Long Press Hint')}
        subtitle={sprintf('Long press word to show hidden letters')}
        value={settings.longPressHintEnabled}
        onTap={settings.onLongPressHintChange}
      />
      <ItemTile title={sprintf('Typing Method')} subtitle={sprintf(titles[mode])} onTap={() => void chooseMode()} />
    </>
  )
}
