import { LineIcon } from './LineIcon'

const eye = 'M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12zM15 12a3 3 0 1 1-6 0 3 3 0 0 1 6 0z'

/** Whether something is shown: an eye, crossed out while a tap hides it. */
export const EyeIcon = ({ isCrossed }: { isCrossed: boolean }) => (
  <LineIcon path={isCrossed ? `${eye}M4.5 4.5l15 15` : eye} />
)
