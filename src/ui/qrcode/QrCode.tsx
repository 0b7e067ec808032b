import encodeQR, { type ErrorCorrection } from 'qr'

interface QrCodeProps {
  text: string
  /** What a screen reader says. */
  label: string
  /** "high" where a picture covers the middle. */
  correction?: ErrorCorrection
  className?: string
}

/** A QR code without a margin, in the colour of the text around it. */
export function QrCode({ text, label, correction = 'medium', className }: QrCodeProps) {
  const rows = encodeQR(text, 'raw', { ecc: correction, border: 1 }) // 0 is refused, so the view leaves the margin out
  const path = rows.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : ''))).join('')
  const size = rows.length - 2
  return (
    <svg
      role="img"
      aria-label={label}
      className={className}
      viewBox={`1 1 ${size} ${size}`}
      shapeRendering="crispEdges"
    >
      <path d={path} fill="currentColor" />
    </svg>
  )
}
