interface FolderIconProps {
  /** The default collection has a star on it. */
  isDefault?: boolean
  /** Edge length in pixels. */
  size?: number
}

/** Stands for a collection of the learner's own, in the colour of the text around it. */
export function FolderIcon({ isDefault = false, size = 20 }: FolderIconProps) {
  return (
    <svg width={size} height={size} viewBox="0 0 24 24" fill="currentColor" fillRule="evenodd" aria-hidden="true">
      <path
        d={`M4 4h5.2a2 2 0 0 1 1.4.6L12 6h8a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z${
          isDefault ? 'm8 5-1.3 2.7-2.9.4 2.1 2-.5 2.9 2.6-1.4 2.6 1.4-.5-2.9 2.1-2-2.9-.4z' : ''
        }`}
      />
    </svg>
  )
}
