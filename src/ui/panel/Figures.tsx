import type { ReactNode } from 'react'

interface FiguresProps {
  /** By their labels. */
  figures: Readonly<Record<string, ReactNode>>
  className?: string
}

/** Numbers and what they count. Each page gives them a look of its own. */
export const Figures = ({ figures, className }: FiguresProps) => (
  <dl className={className}>
    {Object.entries(figures).map(([label, value]) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
)
