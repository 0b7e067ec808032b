const units = ['B', 'KB', 'MB', 'GB', 'TB'] as const

/** A size with one decimal and its unit, for labels that set them apart. */
export function formatSize(bytes: number): { readonly value: number; readonly unit: (typeof units)[number] } {
  let [value, index] = [bytes, 0]
  for (; value >= 1024 && index < units.length - 1; index++) value /= 1024
  return { value: Math.round(value * 10) / 10, unit: units[index] ?? 'B' }
}

/** "512 Bytes", "3.4 KB", "120.5 MB". */
export function formatFileSize(bytes: number): string {
  if (bytes < 1024) return `${bytes} Bytes`
  const [size, unit] = bytes < 1024 ** 2 ? [1024, 'KB'] : bytes < 1024 ** 3 ? [1024 ** 2, 'MB'] : [1024 ** 3, 'GB']
  return `${(bytes / size).toFixed(1)} ${unit}`
}
