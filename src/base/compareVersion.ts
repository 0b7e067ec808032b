/** -1, 0 or 1: older than, as old as, or newer than the reference. Missing parts count as 0; fails when a part is no number. */
export function compareVersion(version: string, reference = '1.18.0'): number {
  const [parts, others] = [version, reference].map((text) => text.split('.').map(readPart)) as [number[], number[]]
  for (let index = 0; index < Math.max(parts.length, others.length); index++) {
    const difference = (parts[index] ?? 0) - (others[index] ?? 0)
    if (difference !== 0) return Math.sign(difference)
  }
  return 0
}

function readPart(text: string): number {
  if (!/^\d+$/.test(text)) throw new TypeError(`"${text}" is no part of a version`)
  return Number(text)
}
