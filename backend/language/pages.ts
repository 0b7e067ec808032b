import { isChinese } from './isChinese'
import { countOf } from './wordCounts'

/** A line of a page, as it is set. */
export interface Line {
  readonly text: string
  /** How large its letters are, in the same unit as `top`. */
  readonly size: number
  /** How far below the top of the page it stands. */
  readonly top: number
}

export type Page = readonly Line[]

const middle = (values: readonly number[]) => values.toSorted((one, other) => one - other)[values.length >> 1] ?? 0

/** The size in which most of a text is set. */
const findBodySize = (lines: readonly Line[]) =>
  middle(lines.flatMap(({ text, size }) => Array(text.length).fill(size)))

/** How much larger than the text a heading is, at least. */
const larger = 1.15
const isHeading = ({ size }: Line, bodySize: number) => size > bodySize * larger

const distancesIn = (rows: readonly number[]) => rows.slice(1).map((top, index) => Math.abs(top - (rows[index] ?? 0)))

/** "7", "- 7 -", "Page 7 of 12", "第 7 页" */
const pageNumber = /^\W*(?:page|p\.|第)?\s*\d+\s*(?:(?:of|\/|页\s*共)\s*\d+)?\s*页?\W*$/i
/** "7 The First Day", or "https://example.com/foxes 1/12" below a printed web page */
const outerNumbers = /^\d+\b\s*|\s*\b\d+(?:\s*\/\s*\d+)?$/g
const numbersAround = (text: string) => (text.match(outerNumbers) ?? []).map((number) => Number.parseInt(number, 10))

interface EdgeLine extends Line {
  /** More room than usual lies between it and the text, and it is no heading. */
  readonly isApart: boolean
}

/** At each end of a page, so many rows may be no part of the text. */
const edgeRows = 2

function findEdges(page: Page, bodySize: number, usualDistance: number): readonly EdgeLine[] {
  const rows = [...new Set(page.map(({ top }) => top))].toSorted((one, other) => one - other)
  return [rows, rows.toReversed()].flatMap((inwards) => {
    const last = distancesIn(inwards).findIndex((distance) => distance > usualDistance * 1.15)
    const isOutside = (place: number) => last < edgeRows && place <= last
    return inwards
      .slice(0, edgeRows)
      .flatMap((row, place) =>
        page
          .filter(({ top }) => top === row)
          .map((line) => ({ ...line, isApart: isOutside(place) && !isHeading(line, bodySize) })),
      )
  })
}

/**
 * Leaves out what stands at the same edge of several pages, in between their sentences: the name of the book or chapter, and
 * the number of the page.
 */
export function leaveOutEdges(pages: readonly Page[]): readonly Page[] {
  const bodySize = findBodySize(pages.flat())
  const isBody = ({ size }: Line) => size < bodySize * larger && size > bodySize / larger
  const distances = pages.flatMap((page) => distancesIn(page.filter(isBody).map(({ top }) => top)))
  const edges = pages.map((page) => findEdges(page, bodySize, middle(distances)))
  return pages.map((page, index) => {
    /** Whether the line is the same on another page, but for its number. */
    const isSame = ({ text, isApart }: EdgeLine, other: EdgeLine, pagesAhead: number) => {
      if (other.text === text) return true
      if (!isApart) return false // "Day 1" and "Day 2" may be headings
      const name = text.replace(outerNumbers, '')
      const numbers = numbersAround(text).map((number) => number + pagesAhead)
      return (
        (name && name === other.text.replace(outerNumbers, '')) ||
        numbersAround(other.text).some((number) => numbers.includes(number))
      )
    }
    const isRepeated = (line: EdgeLine) =>
      (line.isApart && pageNumber.test(line.text)) ||
      edges.some((others, at) =>
        others.some(
          (other) => at !== index && Math.abs(other.top - line.top) < line.size / 2 && isSame(line, other, at - index),
        ),
      )
    const repeated = new Set(edges[index]?.filter(isRepeated).map(({ text, top }) => `${top} ${text}`))
    return page.filter(({ text, top }) => !repeated.has(`${top} ${text}`))
  })
}

const isHan = /\p{Script=Han}/gu
/** In letters: a Chinese sign is as wide as two. */
const widthOf = (text: string) => text.length + (text.match(isHan)?.length ?? 0)

const endsInChinese = (text: string) => /[\p{Script=Han}，。！？：；、][”’）」』]*$/u.test(text)

/** Whether a sentence goes on in the next line, in a paragraph that has both languages. */
const isWithinSentence = (line: string, next: string) =>
  /\p{Script=Han}[，、]?$/u.test(line) ? /^\p{Script=Han}/u.test(next) : /[a-z,]$/i.test(line) && /^[a-z]/.test(next)

/** "tent 帐篷", and below it the next word to learn. */
const isEntry = (line: string, next: string) => /[a-z].*\p{Script=Han}$/iu.test(line) && /^[a-z\d]/i.test(next)

/**
 * Lines to paragraphs: a line that is full, or ends within a sentence, goes on in the next one, and so does a heading. More room
 * than usual or another language begin a paragraph.
 */
export function joinLines(all: readonly Line[]): string {
  const bodySize = findBodySize(all)
  const lines = all
    .map((line) => ({ ...line, text: line.text.trim(), isLarge: isHeading(line, bodySize) }))
    .filter(({ text }) => text)
  const width = lines.reduce((longest, { text, isLarge }) => (isLarge ? longest : Math.max(longest, widthOf(text))), 0)
  const distances = lines.slice(1).map(({ top }, index) => top - (lines[index]?.top ?? 0))
  const usualDistance = middle(distances.filter((distance) => distance > 0))
  return lines
    .map(({ text, size, isLarge }, index) => {
      const next = lines[index + 1]
      const below = next?.text ?? ''
      const [, start] = /([a-z]+)-$/i.exec(text) ?? []
      const [, end = ''] = /^([a-z]+)/i.exec(below) ?? []
      if (start) return countOf(start + end) > 0 ? text.slice(0, -1) : text // "exam-ple", but "well-known"
      const isTitle = index === 0 && widthOf(text) < width * 0.8
      const farthest = Math.max(usualDistance * 1.4, size * 2)
      const isApart = (distances[index] ?? 0) > farthest && !/^[a-z]/.test(below)
      const isFull = widthOf(text) >= width * 0.85
      const isOther = isChinese(text) !== isChinese(below) && !(isFull && isWithinSentence(text, below))
      const isEnd = isTitle || isOther || (!isFull && (/[.!?:”"'。！？：]$/.test(text) || isEntry(text, below)))
      if (isLarge !== next?.isLarge || isApart || (!isLarge && isEnd)) return `${text}\n`
      return endsInChinese(text) ? text : `${text} `
    })
    .join('')
    .trim()
}
