interface ConfettiProps {
  /** A few scraps for the corner of a card, in place of the picture around a tick. */
  isCompact?: boolean
  className?: string
}

const streamers = [
  ['red', 'M28 50.4Q40 30.8 56 53.2'],
  ['amber', 'M156 39.2Q172 22.4 188 39.2'],
  ['green', 'M144 109.2Q160 92.4 176 109.2'],
  ['blue', 'M12 100.8Q24 84 40 100.8'],
] as const

const dots = [
  ['red', 72, 114.8, 4],
  ['amber', 184, 70, 3.5],
  ['green', 20, 67.2, 3],
  ['blue', 164, 47.6, 3.5],
  ['purple', 124, 28, 3],
] as const

const papers = [
  ['pink', 53, 14, -52, 10, 4],
  ['yellow', 75, 30, 12, 9, 3.5],
  ['cyan', 98, 18, 78, 11, 4],
] as const

const compactDots = [
  ['coral', 67, 7, 1.6],
  ['mint', 88, 36, 1.4],
] as const

const colour = (name: string) => `var(--confetti-${name})`

/** Marks a goal that was reached. It lies still. */
export function Confetti({ isCompact = false, className }: ConfettiProps) {
  const [width, height] = isCompact ? [112, 46] : [200, 140]
  return (
    <svg width={width} height={height} className={className} aria-hidden="true">
      {!isCompact &&
        streamers.map(([name, path]) => (
          <path key={name} d={path} stroke={colour(name)} strokeWidth="3" strokeLinecap="round" fill="none" />
        ))}
      {isCompact &&
        papers.map(([name, x, y, angle, width, height]) => (
          <rect
            key={name}
            x={-width / 2}
            y={-height / 2}
            width={width}
            height={height}
            rx="0.6"
            transform={`translate(${x} ${y}) rotate(${angle})`}
            fill={colour(name)}
          />
        ))}
      {(isCompact ? compactDots : dots).map(([name, x, y, radius]) => (
        <circle key={name} cx={x} cy={y} r={radius} fill={colour(name)} />
      ))}
    </svg>
  )
}
