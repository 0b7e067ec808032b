/** A text up to so many words is one article. */
const longestArticle = 900
/** Words of each article that is made of a longer one. */
const pieceLength = 500

const countWords = (text: string) => text.match(/\S+/g)?.length ?? 0

/** Up to the end of a sentence, but not of "Mr.". Windows leaves a sign of its own before each line break. */
const sentences = /.+?(?:[a-z]{3}[.!?]+["”’')]*(?=\s|$)|$)\s*/gis

/** A long text in pieces that can be studied in one go, divided between paragraphs where possible. */
export function divideBook(text: string): string[] {
  if (countWords(text) <= longestArticle) return [text]
  const units = text.split(/\n+/).flatMap((paragraph) => {
    const isShort = countWords(paragraph) <= pieceLength
    const parts = isShort ? [paragraph] : (paragraph.match(sentences) ?? [])
    return parts.map((part, index) => (index === parts.length - 1 ? `${part}\n` : part))
  })
  const pieces: string[] = []
  let piece = ''
  let length = 0
  for (const unit of units) {
    const count = countWords(unit)
    if (length > 0 && length + count > pieceLength) {
      pieces.push(piece.trim())
      piece = ''
      length = 0
    }
    piece += unit
    length += count
  }
  return piece.trim() ? [...pieces, piece.trim()] : pieces
}
