export type Argument = string | number | null | undefined

/**
 * Puts the arguments in the place of "%s" or of "%1s" to "%9s". A lone placeholder takes the first argument whatever its
 * number; where several are and one is "%s", every "%s" takes the first one. Texts with more than one value therefore
 * number them.
 */
export function fillPlaceholders(text: string, values: readonly Argument[]): string {
  const placeholders = text.match(/%\d?s/g)
  if (!placeholders || values.length === 0) return text
  const value = (index: number) => String(values[index] ?? '')

  const [only] = placeholders
  if (placeholders.length === 1 && only) return text.replace(only, () => value(0))
  if (placeholders.includes('%s')) return text.replaceAll('%s', () => value(0))
  return text.replace(/%(\d)s/g, (_, digit) => value(Number(digit) - 1))
}
