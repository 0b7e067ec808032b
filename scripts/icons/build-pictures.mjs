// Renders the pictures of the app: public/assets/images/, its icons/ folder and the app icons in public/icons/.
import { copyFileSync, mkdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import sharp from 'sharp'

const path = (relative) => fileURLToPath(new URL(relative, import.meta.url))
const images = path('../../public/assets/images/')
const appIcons = path('../../public/icons/')
mkdirSync(`${images}icons`, { recursive: true })
mkdirSync(appIcons, { recursive: true })

const INK = '#1A1B23'
const BRAND = '#00BD84'

/** Draws an SVG text `width` pixels wide; `viewBox` shows more or less of it than its own view box. */
const draw = (svg, width, viewBox) => {
  const shown = viewBox ? svg.replace(/viewBox="[^"]+"/, `viewBox="${viewBox}"`) : svg
  const [, , boxWidth, boxHeight] = shown
    .match(/viewBox="([^"]+)"/)[1]
    .split(' ')
    .map(Number)
  const size = `width="${width}" height="${Math.round((width * boxHeight) / boxWidth)}"`
  return sharp(Buffer.from(shown.replace('<svg ', `<svg ${size} `)))
}

const source = (name) => readFileSync(path(`./pictures/${name}.svg`), 'utf8')

/** Cuts the corners of a square picture. */
const rounded = async (picture, size) =>
  sharp(await picture.png().toBuffer()).composite([
    {
      input: Buffer.from(
        `<svg width="${size}" height="${size}"><rect width="100%" height="100%" rx="${size * 0.225}"/></svg>`,
      ),
      blend: 'dest-in',
    },
  ])

const webp = { quality: 90, alphaQuality: 100, effort: 6, smartSubsample: true }

// Pictures. The views cut the corners of the logos themselves.
await draw(source('logo'), 384).webp(webp).toFile(`${images}img_logo.webp`)
await draw(source('logo'), 320, '16 16 480 480').webp(webp).toFile(`${images}img_logo_no_padding.webp`)
await draw(source('small-logo'), 240).webp(webp).toFile(`${images}img_small_logo.webp`)
await draw(source('player-logo'), 512).webp(webp).toFile(`${images}player_logo.webp`)
await draw(source('no-data'), 360).webp(webp).toFile(`${images}img_no_data.webp`)
await draw(source('no-data-search'), 360).webp(webp).toFile(`${images}img_no_data_search.webp`)
await draw(source('invitation'), 450).webp(webp).toFile(`${images}img_invitation_1.webp`)
await draw(source('home-top'), 1170).webp(webp).toFile(`${images}home_dictionary_top_bg.webp`)
await draw(source('intro-top'), 1170).webp(webp).toFile(`${images}intro_main_language_top_bg.webp`)

// App icons. Systems cut a maskable icon down to its middle 80 %, so there the logo is drawn smaller.
const png = { compressionLevel: 9, adaptiveFiltering: true }
await (await rounded(draw(source('logo'), 192), 192)).png(png).toFile(`${appIcons}icon-192.png`)
await (await rounded(draw(source('logo'), 512), 512)).png(png).toFile(`${appIcons}icon-512.png`)
await draw(source('logo'), 512, '-28 -28 568 568').png(png).toFile(`${appIcons}icon-maskable-512.png`)
await draw(source('logo'), 180).png(png).toFile(`${appIcons}apple-touch-icon.png`)
copyFileSync(path('./pictures/favicon.svg'), `${appIcons}favicon.svg`)

// Picture icons: the icon set's two-tone forms, an ink line over a breath of green. A view that tints them keeps only
// their shape, so two icons that say different things also differ in shape.
const TWO_TONE = { weight: 'duotone', line: INK }
const pictureIcons = {
  ic_back_color: { icon: 'arrow-left', weight: 'regular', line: INK },
  ic_content_add: { icon: 'plus', weight: 'bold', line: BRAND },
  ic_glossary_player_color: { icon: 'play-circle', ...TWO_TONE },
  ic_glossary_player_list_color: { icon: 'playlist', ...TWO_TONE },
  ic_glossary_player_next_color: { icon: 'skip-forward', ...TWO_TONE },
  ic_glossary_player_pause_color: { icon: 'pause', weight: 'fill', line: BRAND },
  ic_glossary_player_play_color: { icon: 'play', weight: 'fill', line: BRAND },
  ic_glossary_player_pre_color: { icon: 'skip-back', ...TWO_TONE },
  ic_glossary_player_timer_color: { icon: 'timer', ...TWO_TONE },
  ic_glossary_set_color: { icon: 'gear-six', ...TWO_TONE },
  ic_more: { icon: 'dots-three', weight: 'bold', line: INK },
  ic_search: { icon: 'magnifying-glass', ...TWO_TONE },
  ic_study_learning_ai: { icon: 'sparkle', ...TWO_TONE },
  ic_study_learning_auto_scroll: { icon: 'crosshair-simple', ...TWO_TONE },
  ic_study_learning_follow: { icon: 'microphone', ...TWO_TONE },
  ic_study_learning_intensive: { icon: 'headphones', ...TWO_TONE },
  ic_study_learning_set: { icon: 'gear-six', ...TWO_TONE },
  ic_study_learning_set_light: { icon: 'gear-six', weight: 'fill', line: BRAND },
  ic_tab_dictionary: { icon: 'book-open', ...TWO_TONE },
  ic_tab_glossary: { icon: 'cards-three', ...TWO_TONE },
  ic_tab_sentences: { icon: 'quotes', ...TWO_TONE },
  ic_voice_play_color: { icon: 'speaker-high', weight: 'duotone', line: BRAND },
}
for (const [name, { icon, weight, line }] of Object.entries(pictureIcons)) {
  const file = `${icon}${weight === 'regular' ? '' : `-${weight}`}.svg`
  const svg = readFileSync(path(`./node_modules/@phosphor-icons/core/assets/${weight}/${file}`), 'utf8')
    .replace('fill="currentColor"', `fill="${line}"`)
    .replaceAll('opacity="0.2"', `fill="${BRAND}" opacity="0.3"`)
  await draw(svg, 96).png(png).toFile(`${images}icons/${name}.png`)
}

// The logo in the middle of QR codes: a white rim keeps the code's squares off it.
const logo = await (await rounded(draw(source('logo'), 106), 106)).png().toBuffer()
const rim = Buffer.from('<svg width="120" height="120"><rect width="120" height="120" rx="29" fill="#fff"/></svg>')
await sharp(rim)
  .composite([{ input: logo }])
  .png(png)
  .toFile(`${images}icons/icon.png`)
