interface LineIconProps {
  /** The lines, as an SVG path on 24 × 24. */
  path: string
  /** Edge length in pixels. */
  size?: number
  strokeWidth?: number
}

/** A sign drawn with a pen, in the colour of the text around it. For what the icon fonts don't have. */
export const LineIcon = ({ path, size = 24, strokeWidth = 1.8 }: LineIconProps) => (
  <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
    <path
      d={path}
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </svg>
)

export const microphonePath = 'M12 3a3 3 0 0 1 3 3v5a3 3 0 0 1-6 0V6a3 3 0 0 1 3-3M6 11a6 6 0 0 0 12 0M12 17v4M9 21h6'
