/** Shorter lines than that aren't cut off: they are verses, or words to learn. */
const narrowest = 40

const isCut = (line: string, next: string) => /[\w,;—-]$/.test(line) && /^[a-z]/.test(next)

/**
 * E-books and letters as plain text break off each line where it is full, within its sentences. Here, only the paragraphs
 * keep their lines. A text that breaks its lines on purpose stays as it is.
 */
export function joinWrappedLines(text: string): string {
  const lines = text.split(/\r?\n/).map((line) => line.trimEnd())
  const lengths = lines.flatMap(({ length }) => length || []).toSorted((one, other) => one - other)
  const width = lengths[Math.floor(lengths.length * 0.95)] ?? 0
  const breaks = lines.slice(1).flatMap((next, index) => {
    const line = lines[index]
    return line && next ? [{ line, next }] : []
  })
  const cut = breaks.filter(({ line, next }) => isCut(line, next))
  if (width < narrowest || cut.length <= breaks.length / 2) return text
  return lines
    .map((line, index) => {
      const [first] = /^\S+/.exec(lines[index + 1] ?? '') ?? []
      const isFull = line && first && line.length + 1 + first.length > width
      return line + (isFull ? ' ' : '\n')
    })
    .join('')
    .trimEnd()
}
