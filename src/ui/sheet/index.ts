export type { ListOption } from './ListOptionsBottomSheet'
export { type GeneralOption, OptionsList } from './OptionsList'
export { Sheet } from './Sheet'
export { Sheets } from './Sheets'
