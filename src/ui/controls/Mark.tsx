import { LineIcon, signs } from '#/ui/icon'

const lines = { check: 'M4.5 12.5l5 5 10-11', close: signs.cross }

interface MarkProps {
  shape: keyof typeof lines
  /** Edge length in pixels. */
  size?: number
}

/** The plain tick and cross of lists and sheets, in the colour of the text around them. */
export const Mark = ({ shape, size }: MarkProps) => <LineIcon path={lines[shape]} size={size} strokeWidth={2} />
