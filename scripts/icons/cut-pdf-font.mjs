// Cuts the font of exported PDFs to the signs of GB 2312, to the common ones of Big5 and to Latin: 3.3 MB instead of 10.6.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import subsetFont from 'subset-font'

const range = (from, to) => Array.from({ length: to - from + 1 }, (_, at) => from + at)
const signs = (encoding, firsts, seconds) =>
  firsts.flatMap((first) => seconds.map((second) => new TextDecoder(encoding).decode(Uint8Array.of(first, second))))
const blocks = [
  range(0x20, 0x24f), // Latin
  range(0x2b0, 0x36f), // accents
  range(0x2000, 0x206f), // punctuation
  range(0x2100, 0x21ff), // numbers, arrows
  range(0x3000, 0x303f), // Chinese punctuation
  range(0xff00, 0xffef), // wide letters
]
const text = [
  ...signs('gbk', range(0xa1, 0xf7), range(0xa1, 0xfe)),
  ...signs('big5', range(0xa1, 0xc6), range(0x40, 0xfe)),
  ...blocks.flat().map((code) => String.fromCodePoint(code)),
].join('')
const font = readFileSync(
  join(import.meta.dirname, 'node_modules/@expo-google-fonts/noto-sans-sc/400Regular/NotoSansSC_400Regular.ttf'),
)
writeFileSync(
  join(import.meta.dirname, '../../public/assets/fonts/NotoSansSC-Tavrino.ttf'),
  await subsetFont(font, text, { targetFormat: 'truetype' }),
)
