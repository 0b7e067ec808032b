import jpeg from 'jpeg-js'
import { PNG } from 'pngjs'
import { extractImages, getDocumentProxy } from 'unpdf'
import type { PDFPageProxy } from 'unpdf/pdfjs'
import { decodeText } from '#/base/text/decodeText'
import { joinWrappedLines } from './joinWrappedLines'
import { joinLines, leaveOutEdges, type Page } from './pages'
import { readPicture } from './readPicture'

const mostMegapixels = 25
/** A page on A4 with 600 points to the inch. Larger ones are left out. */
const mostScannedPoints = 35e6
/** As e-books write it that are plain text: "a _warm_ loaf". */
const emphasis = /(?<!\w)_([^_\n]+)_(?!\w)/g

function readPng(bytes: Uint8Array): Promise<Page> {
  const file = Buffer.from(bytes)
  if (file.readUInt32BE(16) * file.readUInt32BE(20) > mostMegapixels * 1e6) throw new Error('The picture is too large')
  const { data, width, height } = PNG.sync.read(file)
  return readPicture({ data: new Uint8ClampedArray(data), width, height })
}

function readJpeg(bytes: Uint8Array): Promise<Page> {
  const limits = { maxResolutionInMP: mostMegapixels, maxMemoryUsageInMB: 512 }
  const { data, width, height } = jpeg.decode(bytes, { useTArray: true, ...limits })
  return readPicture({ data: new Uint8ClampedArray(data), width, height })
}

/** Pictures in documents have one, three or four values for each point; the reader wants four. */
function withAlpha(points: Uint8ClampedArray, channels: number): Uint8ClampedArray {
  if (channels === 4) return points
  const count = points.length / channels
  const all = new Uint8ClampedArray(count * 4).fill(255)
  for (let point = 0; point < count; point++)
    for (let color = 0; color < 3; color++)
      all[point * 4 + color] = points[point * channels + (channels === 3 ? color : 0)] ?? 0
  return all
}

const noteAfterWord = /^\s*\[\d{1,3}\]\s*$/
/** Elsewhere it belongs to the text: "5 m²". */
const noteAfterSign = /^\s*\d{1,3}\s*$/
const endingSign = /[.,;:!?”"’)]\s*$/
const smallSigns = /(?<=[.,;:!?”"’)])[¹²³⁰⁴-⁹]+/g

/** Its lines in the order of the file, without the small numbers of notes. A line is as large as most of it. */
async function readLines(page: PDFPageProxy): Promise<Page> {
  const { items } = await page.getTextContent()
  const pieces = items.filter((item) => 'str' in item)
  const lines: (typeof pieces)[] = [[]]
  for (const piece of pieces) {
    lines.at(-1)?.push(piece)
    if (piece.hasEOL) lines.push([])
  }
  return lines.flatMap((line) => {
    const [longest] = line.filter(({ str }) => str.trim()).toSorted((one, other) => other.str.length - one.str.length)
    if (!longest) return []
    const top = Math.round((page.view[3] ?? 0) - longest.transform[5])
    const isNote = (text: string, before = '') =>
      noteAfterWord.test(text) || (noteAfterSign.test(text) && endingSign.test(before))
    const said = line.filter(({ str, height }, at) => height > longest.height * 0.9 || !isNote(str, line[at - 1]?.str))
    return {
      text: said
        .map(({ str }) => str)
        .join('')
        .replace(smallSigns, ''),
      size: Math.round(longest.height),
      top,
    }
  })
}

async function readPdf(bytes: Uint8Array): Promise<readonly Page[]> {
  const pdf = await getDocumentProxy(bytes, { maxImageSize: mostScannedPoints })
  const pages: Page[] = []
  for (let number = 1; number <= pdf.numPages; number++) {
    const lines = await readLines(await pdf.getPage(number))
    if (lines.length > 0) pages.push(lines)
    // a scanned page
    else
      for (const { data, width, height, channels } of await extractImages(pdf, number))
        pages.push(await readPicture({ data: withAlpha(data, channels), width, height }))
  }
  return pages
}

const joinPages = (pages: readonly Page[]) => joinLines(leaveOutEdges(pages).flat())

/** The text of a PDF, a photo or a text file. Fails on anything else. */
export async function readDocument(bytes: Uint8Array): Promise<string> {
  const start = Buffer.from(bytes.subarray(0, 8)).toString('latin1')
  if (start.startsWith('%PDF')) return joinPages(await readPdf(bytes))
  if (start.startsWith('\xff\xd8')) return joinPages([await readJpeg(bytes)])
  if (start.startsWith('\x89PNG')) return joinPages([await readPng(bytes)])
  const text = decodeText(bytes)
  if (text === undefined) throw new Error('This is no text')
  return joinWrappedLines(text).replace(emphasis, '$1')
}
