import type { ReactNode } from 'react'
import type { Services } from '#/base/Services'
import { Navigator, type OpenRoute } from '#/ui/navigator'
import { CustomBottomSheet, type CustomBottomSheetOptions } from './CustomBottomSheet'
import { type ListOption, ListOptionsBottomSheet } from './ListOptionsBottomSheet'
import { type GeneralOption, OptionsList } from './OptionsList'
import { Sheet } from './Sheet'

/** Opens sheets over the page. Each call gives what the learner chose there, or nothing when the sheet was dismissed. */
export class Sheets {
  static make = ({ get }: Services) => new Sheets(get(Navigator))

  constructor(private readonly navigator: Pick<Navigator, 'open'>) {}

  /**
   * Any content in the common frame; it closes the sheet with its result:
   *
   *     const minutes = await sheets.showCustomModalBottomSheet<number>(
   *       (sheet) => <TimerPicker onPick={sheet.close} />,
   *       { title: sprintf('Auto-Stop') },
   *     )
   */
  showCustomModalBottomSheet<Result = void>(
    content: ReactNode | ((sheet: OpenRoute<Result>) => ReactNode),
    options: CustomBottomSheetOptions,
  ): Promise<Result | undefined> {
    return this.navigator.open<Result>({
      kind: 'popup',
      content: (sheet) => (
        <CustomBottomSheet {...options} onClose={sheet.close}>
          {typeof content === 'function' ? content(sheet) : content}
        </CustomBottomSheet>
      ),
    }).result
  }

  showOptionsPicker<Value>(picker: {
    title: string
    options: readonly GeneralOption<Value>[]
    selected?: Value
  }): Promise<Value | undefined> {
    return this.showCustomModalBottomSheet<Value>(
      (sheet) => <OptionsList options={picker.options} selected={picker.selected} onSelect={sheet.close} />,
      { title: picker.title },
    )
  }

  showListOptionsBottomSheet<Value>(list: {
    /** What a screen reader says. */
    label: string
    options: readonly ListOption<Value>[]
    selected?: Value
  }): Promise<Value | undefined> {
    return this.navigator.open<Value>({
      kind: 'popup',
      content: (sheet) => (
        <Sheet
          label={list.label}
          backgroundColor="var(--surface)"
          barrierColor="var(--dialog-barrier)"
          onClose={sheet.close}
        >
          <ListOptionsBottomSheet
            options={list.options}
            selected={list.selected}
            onSelect={sheet.close}
            onClose={sheet.close}
          />
        </Sheet>
      ),
    }).result
  }
}
