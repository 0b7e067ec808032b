import styles from './Placeholders.module.css'

interface PlaceholdersProps {
  count?: number
  /** "cards" lie below each other, as high as articles; those of a "strip" side by side, as libraries do. */
  layout?: 'cards' | 'strip'
  className?: string
}

/** All that are in sight breathe as one, and go on in the same breath when others take their place. */
const joinBreath = (element: HTMLElement | null) => {
  for (const animation of element?.getAnimations() ?? []) animation.startTime = 0
}

/** Cards that lie where those on their way will, so that nothing moves when they come. */
export const Placeholders = ({ count = 4, layout = 'cards', className = '' }: PlaceholdersProps) => (
  <div ref={joinBreath} className={`${styles[layout]} ${className}`} aria-hidden="true">
    {Array.from({ length: count }, (_, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: one is like the other
      <div key={place} />
    ))}
  </div>
)
