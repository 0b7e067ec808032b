/** As many whole lines of a list as fit. A single line that is too long is cut where it has to be. */
export function cutAtLineEnd(text: string, longest: number): string {
  if (text.length <= longest) return text
  const end = text.lastIndexOf('\n', longest)
  return text.slice(0, end > 0 ? end : longest)
}
