/*
 * Holds the icon tables against the files in the public folder, which therefore have to be there.
 * The character map of each WOFF2 font is unpacked to see whether it covers the registered code
 * points, and the picture names are compared with their folder. The other tests look at the
 * registry's order, size and shared glyphs.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { brotliDecompressSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { assetIconNames } from './assetIconNames'
import { glyphs, headphonesGlyph, IconFontRegistry } from './IconFontRegistry'

const publicFolder = new URL('../../../public/', import.meta.url)

/** The code points that a WOFF2 file has glyphs for, from the 32-bit subtable of its character map. */
function readCodePoints(font: Buffer) {
  // The table directory follows the 48 bytes of the WOFF2 header.
  let position = 48
  // Seven bits per byte, the highest bit announcing another: 0x81 0x00 gives 1 * 128 + 0 = 128.
  const readLength = () => {
    let length = 0
    let byte: number
    do {
      byte = font.readUInt8(position++)
      length = length * 128 + (byte & 127)
    } while (byte & 128)
    return length
  }

  // The tables stand one after the other in a single compressed stream, in the order of the table directory.
  let start = 0
  let cmapStart = -1
  for (let table = font.readUInt16BE(12); table > 0; table--) {
    const flags = font.readUInt8(position++)
    const tag = flags & 63
    // 63 stands for a tag outside the known list, spelled out in the next four bytes.
    if (tag === 63) position += 4
    let length = readLength()
    // These are glyf and loca, where version 3 means untransformed; elsewhere it is 0.
    const isOutline = tag === 10 || tag === 11
    const isTransformed = isOutline ? flags >> 6 !== 3 : flags >> 6 !== 0
    // The stream holds the transformed table, so this second length is the one that moves `start`
    // on.
    if (isTransformed) length = readLength()
    if (tag === 0) cmapStart = start
    start += length
  }
  const cmap = brotliDecompressSync(font.subarray(position, position + font.readUInt32BE(20))).subarray(cmapStart)

  const codePoints = new Set<number>()
  for (let subtable = 0; subtable < cmap.readUInt16BE(2); subtable++) {
    const offset = cmap.readUInt32BE(4 + subtable * 8 + 4)
    // Format 12 is the one with 32-bit groups; each takes 12 bytes and begins with its first and
    // last code point.
    if (cmap.readUInt16BE(offset) !== 12) continue
    for (let group = 0; group < cmap.readUInt32BE(offset + 12); group++) {
      const [first, last] = [0, 4].map((field) => cmap.readUInt32BE(offset + 16 + group * 12 + field)) as [
        number,
        number,
      ]
      for (let codePoint = first; codePoint <= last; codePoint++) codePoints.add(codePoint)
    }
  }
  return codePoints
}

test('the registry lists every named glyph once, in plain character order', () => {
  const names = [...IconFontRegistry.getAllIcons().keys()]
  expect(names).toHaveLength(109)
  expect(names).toEqual([...names].sort())
  expect([names[0], names.at(-1)]).toEqual(['add', 'word_learning_done'])

  // Emptying the returned map must leave the registry as it was.
  IconFontRegistry.getAllIcons().clear()
  expect(IconFontRegistry.getAllIcons().size).toBe(109)
})

test('names share a glyph only within a font', () => {
  expect(glyphs.add).toEqual(glyphs.chat_input_add)
  expect(glyphs.voice.codePoint).toBe(glyphs.appLock.codePoint)
  expect(glyphs.voice).not.toEqual(glyphs.appLock)
})

test('the built fonts have a drawing for every glyph', () => {
  const fonts = new Map<string, Set<number>>()
  const missing = [...IconFontRegistry.getAllIcons(), ['headphones', headphonesGlyph] as const].filter(
    ([, { family, codePoint }]) => {
      // Each font is unpacked once, at its first glyph.
      if (!fonts.has(family)) {
        fonts.set(family, readCodePoints(readFileSync(new URL(`assets/fonts/${family}.woff2`, publicFolder))))
      }
      return !fonts.get(family)?.has(codePoint)
    },
  )
  expect(missing).toEqual([])
})

test('the picture icons are the files in their folder', () => {
  expect(readdirSync(new URL('assets/images/icons/', publicFolder)).sort()).toEqual(
    assetIconNames.map((name) => `${name}.png`),
  )
})
