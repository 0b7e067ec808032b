/** The edge of the square in which codes are looked for, in a place of this size. */
export function getWindowSide(width: number, height: number): number {
  const shortest = Math.min(width, height)
  const side = Math.min(250, shortest - 48)
  return side < 180 ? shortest * 0.72 : side
}
