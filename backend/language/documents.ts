import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { gunzipSync } from 'node:zlib'
import jpeg from 'jpeg-js'
import { PNG } from 'pngjs'
import { createOCREngine } from 'tesseract-wasm'
import { loadWasmBinary } from 'tesseract-wasm/node'
import { extractImages, extractText, getDocumentProxy } from 'unpdf'
import { decodeText } from '#/base/text/decodeText'
import { isWord, spell } from './spelling'

interface Picture {
  readonly data: Uint8ClampedArray
  readonly width: number
  readonly height: number
}

const letters = '@tesseract.js-data/eng/4.0.0_best_int/eng.traineddata.gz'
const mostMegapixels = 25
/** Letters that were taken for others make words that there aren't: "middie". */
const wholeWords = /(?<![\w'’-])[a-z]+(?![\w'’-])/g
/** Below that, most of the words are guesses. */
const leastConfidence = 0.7

let reader: ReturnType<typeof startReader> | undefined

async function startReader() {
  const reader = await createOCREngine({ wasmBinary: await loadWasmBinary() })
  reader.loadModel(gunzipSync(await readFile(createRequire(import.meta.url).resolve(letters))))
  return reader
}

/** Empty if it can't be read. A page that lies askew comes out jumbled, which this doesn't notice. */
async function readPicture(picture: Picture): Promise<string> {
  reader ??= startReader()
  const ready = await reader
  ready.loadImage(picture)
  const words = ready.getTextBoxes('word').filter(({ text }) => /\w/.test(text))
  const confidence = words.reduce((sum, word) => sum + word.confidence, 0) / words.length
  return confidence > leastConfidence ? ready.getText().replace(wholeWords, (word) => spell(word) ?? word) : ''
}

function readPng(bytes: Uint8Array): Promise<string> {
  const file = Buffer.from(bytes)
  if (file.readUInt32BE(16) * file.readUInt32BE(20) > mostMegapixels * 1e6) throw new Error('The picture is too large')
  const { data, width, height } = PNG.sync.read(file)
  return readPicture({ data: new Uint8ClampedArray(data), width, height })
}

function readJpeg(bytes: Uint8Array): Promise<string> {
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

async function readPdf(bytes: Uint8Array): Promise<string> {
  const pdf = await getDocumentProxy(bytes)
  const { text } = await extractText(pdf, { mergePages: false })
  const pages: string[] = []
  for (const [index, page] of text.entries()) {
    if (page.trim()) pages.push(page)
    // a scanned page
    else
      for (const { data, width, height, channels } of await extractImages(pdf, index + 1))
        pages.push(await readPicture({ data: withAlpha(data, channels), width, height }))
  }
  return pages.join('\n')
}

/** Lines to paragraphs: a line that is full, or ends within a sentence, goes on in the next one. */
export function joinLines(text: string): string {
  const lines = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
  const width = lines.reduce((longest, { length }) => Math.max(longest, length), 0)
  return lines
    .map((line, index) => {
      const [, start] = /([a-z]+)-$/i.exec(line) ?? []
      const [, end = ''] = /^([a-z]+)/i.exec(lines[index + 1] ?? '') ?? []
      if (start) return isWord(start + end) ? line.slice(0, -1) : line // "exam-ple", but "well-known"
      const isTitle = index === 0 && line.length < width * 0.8
      const isEnd = isTitle || (/[.!?:”"']$/.test(line) && line.length < width * 0.85)
      return line + (isEnd ? '\n' : ' ')
    })
    .join('')
    .trim()
}

/** The text of a PDF, a photo or a text file. Fails on anything else. */
export async function readDocument(bytes: Uint8Array): Promise<string> {
  const start = Buffer.from(bytes.subarray(0, 8)).toString('latin1')
  if (start.startsWith('%PDF')) return joinLines(await readPdf(bytes))
  if (start.startsWith('\xff\xd8')) return joinLines(await readJpeg(bytes))
  if (start.startsWith('\x89PNG')) return joinLines(await readPng(bytes))
  const text = decodeText(bytes)
  if (text === undefined) throw new Error('This is no text')
  return text
}
