import { logWarning } from '#/base/log'

const defaultPattern = '`([^`]+)`|\n'

/**
 * A pattern of the server may not keep the page waiting. One repetition in each alternative, and none of a group, takes
 * no time worth mentioning on any text; with three of them a list can take minutes.
 */
function isQuick(pattern: string): boolean {
  const simplified = pattern.replaceAll(/\\.|\[(?:\\.|[^\]\\])*\]/gs, 'x').replaceAll('(?:', '(')
  return simplified.split('|').every((alternative) => {
    const count = (part: RegExp) => alternative.match(part)?.length ?? 0
    return count(/\(/g) === count(/\)/g) && count(/\)[*+?{]/g) === 0 && count(/(?:[*+?]|\{\d+,?\d*\})\??/g) <= 1
  })
}

function compile(pattern: string): RegExp {
  try {
    if (isQuick(pattern)) return new RegExp(pattern, 'g')
    logWarning(`The pattern for descriptions could take too long: ${pattern}`)
  } catch (exception) {
    logWarning('The pattern for descriptions is unreadable', { exception })
  }
  return new RegExp(defaultPattern, 'g')
}

let latest = { pattern: defaultPattern, expression: compile(defaultPattern) }

/**
 * A description as one line for a list.
 * @param pattern finds what is left out, but for its first group; from the server's configuration.
 */
export function getDescriptionPlainText(description: string | null | undefined, pattern: string | null): string {
  const wanted = pattern ?? defaultPattern
  if (wanted !== latest.pattern) latest = { pattern: wanted, expression: compile(wanted) }
  return (description ?? '')
    .replaceAll('\n', '  ')
    .replace(latest.expression, (_, group) => (typeof group === 'string' ? group : ''))
    .trim()
}
