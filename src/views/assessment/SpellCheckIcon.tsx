import { LineIcon } from '#/ui/icon'

const lines = 'M3 14l4-10 4 10M4.4 10.5h5.2M14 4v10M14 8.5a2.8 2.8 0 1 1 0 3M11 19l3 3 7-7'

/** Letters with a tick: the sign of word tests. */
export const SpellCheckIcon = ({ size }: { size?: number }) => <LineIcon path={lines} size={size} strokeWidth={2} />
