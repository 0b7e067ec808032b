/** Where a long article was left for another one. */
export interface LeftPlace {
  readonly articleId: string
  readonly positionMs: number
}

/** Who comes back to a short one begins it anew. */
const longMs = 3 * 60 * 1000
const mostPlaces = 50

/** The places with that of an article that is left now. One that stands at its beginning needs none. */
export function leavePlace(
  places: readonly LeftPlace[],
  left: LeftPlace,
  durationMs: number | undefined,
): readonly LeftPlace[] {
  const others = places.filter(({ articleId }) => articleId !== left.articleId)
  // In a tunnel, nobody knows how long it is.
  const isLong = durationMs === undefined ? others.length < places.length : durationMs >= longMs
  return isLong && left.positionMs > 0 ? [left, ...others].slice(0, mostPlaces) : others
}
