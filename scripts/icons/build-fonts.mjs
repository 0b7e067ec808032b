// Builds public/assets/fonts/IconFont*.woff2 from glyphs.mjs, and a contact sheet of all glyphs in the temp folder.
import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright'
import svg2ttf from 'svg2ttf'
import svgpath from 'svgpath'
import wawoff2 from 'wawoff2'
import { findBrowser } from '../browser.mjs'
import { fonts } from './glyphs.mjs'

/**
 * Icons and hand-made shapes share this 256-wide square. At 2048 units per em each step of it
 * becomes 8 font units, so rounding to whole units shifts a point by at most a sixteenth of a
 * step.
 */
const GRID = 256
const UNITS_PER_EM = 2048

const iconsFolder = fileURLToPath(new URL('./node_modules/@phosphor-icons/core/assets/', import.meta.url))
const fontsFolder = fileURLToPath(new URL('../../public/assets/fonts/', import.meta.url))

/**
 * Takes "star" or "star/fill": the weight names both the folder and the file's suffix, as in
 * fill/star-fill.svg, while regular files have no suffix. Returns the path data of the whole icon
 * as one string.
 */
const readIcon = (icon) => {
  const [name, weight = 'regular'] = icon.split('/')
  const svg = readFileSync(join(iconsFolder, weight, `${name}${weight === 'regular' ? '' : `-${weight}`}.svg`), 'utf8')
  const paths = [...svg.matchAll(/<path d="([^"]+)"\/>/g)].map((match) => match[1])
  // Only path data is carried into the font, so a circle or rect in the SVG would be missing from
  // the glyph. Stopping here keeps such an icon from being built incomplete.
  if (paths.length === 0 || svg.replace(/<\/?(svg|path)\b[^>]*>/g, '').trim() !== '') {
    throw new Error(`${icon} isn't drawn with plain paths alone`)
  }
  return paths.join('')
}

/** The outline in font units: y runs upwards there, and the em box is the icon's own square. */
const toOutline = (layers) =>
  svgpath(layers.map((layer) => (typeof layer === 'string' ? readIcon(layer) : layer.path)).join(''))
    .abs()
    .unarc()
    .scale(UNITS_PER_EM / GRID, -UNITS_PER_EM / GRID)
    .translate(0, UNITS_PER_EM)
    .round(1)
    .toString()

const buildFont = async (family, glyphs) => {
  // The keys are decimal code points and go into a decimal character reference as they are.
  const drawings = Object.entries(glyphs).map(
    ([codePoint, layers]) => `<glyph unicode="&#${codePoint};" d="${toOutline(layers)}"/>`,
  )
  // Ascent 2048 and descent 0 match the flipped outlines: the top of an icon, y = 0, lands at 2048
  // and its bottom, y = 256, at 0.
  const svgFont = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="${family}" horiz-adv-x="${UNITS_PER_EM}">
    <font-face font-family="${family}" units-per-em="${UNITS_PER_EM}" ascent="${UNITS_PER_EM}" descent="0"/>
    <missing-glyph/>${drawings.join('')}</font></defs></svg>`
  // The fixed time stamp keeps the files the same from one build to the next.
  const ttf = svg2ttf(svgFont, { ts: 0, version: '1.0', copyright: 'Copyright (c) 2023 Phosphor Icons, MIT License' })
  // A Buffer, since the contact sheet calls toString('base64') on it, which a plain Uint8Array
  // would not encode.
  return Buffer.from(await wawoff2.compress(ttf.buffer))
}

/**
 * The fonts are embedded as data URLs, so the page needs no files; `built` must hold every family
 * of `fonts` by then.
 */
const contactSheet = (built) => {
  const cells = Object.entries(fonts).map(([family, glyphs]) => {
    const icons = Object.keys(glyphs).map((codePoint) => {
      // 57345 is shown as E001.
      const hex = Number(codePoint).toString(16).toUpperCase()
      const glyph = `<i style="font-family:${family}">&#${codePoint};</i>`
      return `<div><b>${glyph}</b><span>${glyph}</span><small>${hex}</small></div>`
    })
    return `<h2>${family}</h2><section>${icons.join('')}</section>`
  })
  const faces = Object.entries(built).map(
    ([family, woff2]) =>
      `@font-face{font-family:${family};src:url(data:font/woff2;base64,${woff2.toString('base64')})}`,
  )
  return `<!doctype html><meta charset="utf-8"><style>${faces.join('')}
    body{font:12px sans-serif;margin:16px;color:#1a1b23} h2{margin:8px 0}
    section{display:grid;grid-template-columns:repeat(12,1fr);gap:8px}
    div{display:flex;flex-direction:column;align-items:center;gap:6px}
    i{font-style:normal;line-height:1;display:block} b{font-size:72px;font-weight:400;background:#e3f6ee} span{font-size:24px}
  </style>${cells.join('')}`
}

mkdirSync(fontsFolder, { recursive: true })
const built = {}
// An icon that can't be read ends the run here, with the fonts before it already written.
for (const [family, glyphs] of Object.entries(fonts)) {
  built[family] = await buildFont(family, glyphs)
  writeFileSync(join(fontsFolder, `${family}.woff2`), built[family])
  console.log(`${family}.woff2: ${Object.keys(glyphs).length} glyphs, ${built[family].length} bytes`)
}

const picture = join(mkdtempSync(join(tmpdir(), 'icon-fonts-')), 'sheet.png')
const browser = await chromium.launch({ executablePath: findBrowser() })
const page = await browser.newPage({ viewport: { width: 1240, height: 800 } })
await page.setContent(contactSheet(built))
// Without this wait the screenshot could be taken before the embedded fonts are ready, with blank
// or substitute signs.
await page.evaluate(() => document.fonts.ready)
await page.screenshot({ path: picture, fullPage: true })
await browser.close()
console.log(`Contact sheet: ${picture}`)
