/** A card and the room around it. */
const cardPx = 142

interface Strip {
  readonly widthPx: number
  readonly scrolledPx: number
  readonly count: number
}

/** How many screens a strip of cards fills, and which of them is seen: the next one as soon as a tenth of it shows. */
export function findStripPage({ widthPx, scrolledPx, count }: Strip): {
  readonly page: number
  readonly pages: number
} {
  const pages = Math.ceil((count * cardPx) / widthPx)
  return { pages, page: Math.min(pages - 1, Math.floor(scrolledPx / widthPx + 0.9)) }
}
