import { useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { mixText } from '#/base/text/mixText'
import { type CoveredBook, UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import styles from './BookCover.module.css'

interface BookCoverProps {
  /** Without a picture, and until it is there, its cover is drawn. */
  book: (CoveredBook & { readonly id: string; readonly name: string | null }) | undefined
  /** In pixels, as the height and the radius. */
  width?: number
  height?: number
  radius?: number
}

/** Lie behind the letter, so that two books of one colour differ. */
const patterns = [
  'M52 104a34 34 0 1 0 0-68 34 34 0 0 0 0 68M6 26a16 16 0 1 0 0-32 16 16 0 0 0 0 32', // two balls
  'M0 66q20-20 40-6t37-8v38H0zM0 78q24-14 44-4t33-6v22H0z', // hills
  'M77-6v22L0 76V54zM77 40v22L34 96H6z', // stripes
  'M77 0v46A46 46 0 0 1 31 0zM0 90V62a28 28 0 0 1 28 28z', // two suns
]
const colorCount = 8

/** The cover of a word book of the catalogue: a picture, or one that the name decides. */
export function BookCover({ book, width = 77, height = 90, radius = 8 }: BookCoverProps) {
  const coverUrl = useCoverUrl(book)
  const [shownUrl, setShownUrl] = useState<string>()
  const name = book?.name?.trim() ?? ''
  const [initial] = name
  const look = mixText(name)
  const color = `var(--cover-${look % colorCount})`
  const fontSize = Math.min(40, Math.max(16, width / 2.2))
  return (
    <span
      className={styles.cover}
      style={{ inlineSize: width, blockSize: height, borderRadius: radius, fontSize, color }}
      aria-hidden="true"
    >
      <svg className={styles.pattern} viewBox="0 0 77 90" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
        <path d={patterns[Math.floor(look / colorCount) % patterns.length]} />
      </svg>
      <span className={styles.letter}>{initial ?? <BookShape />}</span>
      {coverUrl && (
        <img
          src={coverUrl}
          alt=""
          draggable={false}
          data-shown={shownUrl === coverUrl || undefined}
          onLoad={() => setShownUrl(coverUrl)}
        />
      )}
    </span>
  )
}

/** The picture on a book. A copy has the one that it began with until that of its publisher is known. */
function useCoverUrl(book: BookCoverProps['book']): string | null | undefined {
  const books = useService(UserGlossaryBookRepository)
  const [published, setPublished] = useState<{ readonly id: string; readonly coverUrl: string | null }>()
  useEffect(() => {
    if (book?.type !== 'system') return
    let isWanted = true
    void books.getCoverUrl(book).then((coverUrl) => isWanted && setPublished({ id: book.id, coverUrl }))
    return () => {
      isWanted = false
    }
  }, [books, book])
  return published && published.id === book?.id ? published.coverUrl : book?.coverUrl
}

const BookShape = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d="M6 3h12v18H6a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2zM4 18.5a2 2 0 0 1 2-1.5h12" />
  </svg>
)
