const lines = { check: 'M4.5 12.5l5 5 10-11', close: 'M6 6l12 12M18 6 6 18' }

interface MarkProps {
  shape: keyof typeof lines
  /** Edge length in pixels. */
  size?: number
}

/** The plain tick and cross of lists and sheets, in the colour of the text around them. */
export function Mark({ shape, size = 24 }: MarkProps) {
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
      <path
        d={lines[shape]}
        fill="none"
        stroke="currentColor"
        strokeWidth="2"
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  )
}
