import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { gunzipSync } from 'node:zlib'
import { createOCREngine } from 'tesseract-wasm'
import { loadWasmBinary } from 'tesseract-wasm/node'
import type { Page } from './pages'
import { type Picture, straighten, turnBack } from './straighten'
import { countOf, findSimilar } from './wordCounts'

const letters = '@tesseract.js-data/eng/4.0.0_best_int/eng.traineddata.gz'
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

/** Letters are misread, as in "tbe": what is no word becomes a frequent one. Others stay, since they may only be rare. */
const correctLetters = (word: string) =>
  countOf(word) > 0 ? word : (findSimilar(word, (other) => countOf(other) > 2000) ?? word)

/** "I" stands alone in nearly every text, and looks like a line: "| saw", "l’m". After a number, an "l" is a litre. */
const correctLine = (text: string) =>
  text
    .replace(/(?<=[a-z])\|/g, 'l')
    .replace(/\||(?<!\d ?)\bl\b/g, 'I')
    .replace(wholeWords, correctLetters)

/** As most words of a text look: "word", "Don’t," or "I", also when that is taken for a line. */
const usualWord = /^\W*(?:[AI|]|I['’][a-z]+|[A-Z]?[a-z]+(?:['’-][a-z]+)*)\W*$/

/** The reader knows only English: the Chinese between it, as in books for learners, becomes "E4EER" and the like. */
const isGuess = ({ text, confidence }: { text: string; confidence: number }) =>
  confidence < (usualWord.test(text) ? 0.2 : 0.6)

const capitals = /^\W*[A-Z\d]{2,}\W*$/

/** Capitals beside a guess belong to it: a few Chinese signs look like "HE". */
const leaveOutGuesses = (words: readonly Word[]) =>
  words.filter(
    (word, at) =>
      !isGuess(word) &&
      !(capitals.test(word.text) && [words[at - 1], words[at + 1]].some((near) => near && isGuess(near))),
  )

type Word = ReturnType<Awaited<ReturnType<typeof startReader>>['getTextBoxes']>[number]

/** A phone that is held flat over a book doesn't know which side is up. */
const sides = [0, 90, 270, 180]

/** By how many degrees a page is turned to the right. The reader may know words that stand askew, but jumbles them. */
function findSide(words: readonly Word[]): number {
  const counts = new Map<number, number>()
  for (const [at, { rect }] of words.slice(1).entries()) {
    const before = words[at]?.rect ?? rect
    const [right, down] = [rect.left - before.left, rect.top - before.top]
    const side = Math.abs(right) > Math.abs(down) ? (right > 0 ? 0 : 180) : down > 0 ? 90 : 270
    counts.set(side, (counts.get(side) ?? 0) + 1)
  }
  return sides.toSorted((one, other) => (counts.get(other) ?? 0) - (counts.get(one) ?? 0))[0] ?? 0
}

/** The lines of a printed page on a photo; none if it can't be read. */
export async function readPicture(picture: Picture): Promise<Page> {
  for (const degrees of sides) {
    const { page, side } = await readSide(picture, degrees)
    if (page.length > 0) return side === 0 ? page : (await readSide(picture, degrees + side)).page
  }
  return []
}

async function readSide(picture: Picture, degrees: number): Promise<{ page: Page; side: number }> {
  reader ??= startReader()
  const ready = await reader
  ready.loadImage(straighten(degrees === 0 ? picture : turnBack(picture, degrees)))
  const words = ready.getTextBoxes('word').filter(({ text }) => text.trim())
  const known = words.filter((word) => /\w/.test(word.text) && !isGuess(word))
  const confidence = known.reduce((sum, word) => sum + word.confidence, 0) / known.length
  if (!(confidence > leastConfidence) || known.length < words.length / 2) return { page: [], side: 0 }
  const page = ready.getTextBoxes('line').flatMap(({ text, rect }) => {
    const said = leaveOutGuesses(words.splice(0, text.match(/\S+/g)?.length ?? 0))
    if (said.length === 0) return []
    // A long line of a page that lies a little askew is much higher than its letters.
    const size = Math.max(...said.map(({ rect: { top, bottom } }) => bottom - top))
    return { text: correctLine(said.map((word) => word.text).join(' ')), size, top: rect.top }
  })
  return { page, side: findSide(known) }
}
