/** -1, 0 or 1: older than, as old as, or newer than the reference. A part that is missing or no number counts as 0. */
export function compareVersion(version: string, reference = '1.18.0'): number {
  const [parts = [], others = []] = [version, reference].map((text) => text.split('.').map(readPart))
  for (let index = 0; index < Math.max(parts.length, others.length); index++) {
    const difference = (parts[index] ?? 0) - (others[index] ?? 0)
    if (difference !== 0) return Math.sign(difference)
  }
  return 0
}

const readPart = (text: string) => (/^\d+$/.test(text) ? Number(text) : 0)
