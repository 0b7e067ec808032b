/** A text up to so many words is one article. */
const longestArticle = 900
/** Words of each article that is made of a longer one. */
const pieceLength = 500

const countWords = (text: string) => text.match(/\S+/g)?.length ?? 0

/** Up to the end of a sentence, but not of "Mr.". Windows leaves a sign of its own before each line break. */
const sentences = /.+?(?:[a-z]{3}[.!?]+["”’')]*(?=\s|$)|$)\s*/gis

/** What it names comes after it. */
const isHeading = (paragraph: string) => /^.{0,80}[\p{L}\p{N})]\s*$/u.test(paragraph)

/** A long text in pieces that can be studied in one go, divided between paragraphs where possible. */
export function divideBook(text: string): string[] {
  if (countWords(text) <= longestArticle) return [text]
  const units = text.split(/\n+/).flatMap((paragraph) => {
    const isShort = countWords(paragraph) <= pieceLength
    const parts = isShort ? [paragraph] : (paragraph.match(sentences) ?? [])
    return parts.map((part, index) => (index === parts.length - 1 ? `${part}\n` : part))
  })
  const pieces: string[][] = [[]]
  let length = 0
  for (const unit of units) {
    const piece = pieces.at(-1) ?? []
    const words = countWords(unit)
    if (piece.length > 0 && length + words > pieceLength) {
      const end = piece.findLastIndex((unit) => !isHeading(unit)) + 1
      const headings = end > 0 ? piece.splice(end) : []
      pieces.push(headings)
      length = countWords(headings.join(''))
    }
    pieces.at(-1)?.push(unit)
    length += words
  }
  return pieces.map((piece) => piece.join('').trim()).filter(Boolean)
}
