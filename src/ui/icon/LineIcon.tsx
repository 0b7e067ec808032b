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
