/**
 * Finds what neither the compiler nor the linter sees: texts, colours, text sizes, class names, the order of folders,
 * outboxes and numbers of migrations.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { isLanguageCode } from '../src/i18n/languages.ts'
import { creditsFile, makeCredits } from './credits.ts'

const root = join(import.meta.dirname, '..')
const problems: string[] = []

function filesIn(folder: string, ending: RegExp): string[] {
  return readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .filter((name) => ending.test(name))
    .map((name) => join(folder, name))
}
const read = (file: string) => readFileSync(join(root, file), 'utf8')

// All languages know the same texts.
const placeholders = (text: string) => (text.match(/%\d?s/g) ?? []).sort().join(' ')
const english: Record<string, string> = JSON.parse(read('public/assets/l10n/intl_en.json'))
for (const file of filesIn('public/assets/l10n', /\.json$/)) {
  const code = /intl_(.*)\.json$/.exec(file)?.[1] ?? ''
  if (!isLanguageCode(code)) problems.push(`${file}: src/i18n/languages.ts knows no language "${code}"`)
  const table: Record<string, string> = JSON.parse(read(file))
  for (const key in english) if (!table[key]) problems.push(`${file}: "${key}" isn't translated`)
  for (const [key, text] of Object.entries(table)) {
    const original = english[key]
    if (original === undefined) problems.push(`${file}: "${key}" is missing in English`)
    else if (placeholders(text) !== placeholders(original))
      problems.push(`${file}: "${key}" has other placeholders than in English`)
  }
}

// The theme owns the colours.
const colour = /#[0-9a-f]{3,8}\b|\b(?:rgb|hsl|oklch|lab|hwb)a?\(/gi
for (const file of filesIn('src', /\.css$/)) {
  if (file.startsWith(join('src', 'ui', 'theme'))) continue
  for (const match of read(file)
    .replace(/\/\*[\s\S]*?\*\//g, '')
    .matchAll(colour))
    problems.push(`${file}: ${match[0]} is written outside src/ui/theme/`)
}

// Words can be read: they have a contrast of 4.5 to their ground, or to any page and card where their rule names none. What
// is a sign, large, or pale on purpose says so on the same line. Hints, and what can't be used now, are pale everywhere.
const palette = new Map(
  [...read(join('src', 'ui', 'theme', 'palette.css')).matchAll(/(--[\w-]+): ([^;]*);/g)].map(
    ([, name = '', value = '']) => {
      const [light = '', dark = light] = value.match(/#[0-9a-f]{6,8}\b/g) ?? []
      return [name, [light, dark]]
    },
  ),
)
const channels = (code: string) =>
  [1, 3, 5, 7].map((at) => (at < code.length ? Number.parseInt(code.slice(at, at + 2), 16) / 255 : 1))
const luminance = (colour: readonly number[]) =>
  [0.2126, 0.7152, 0.0722].reduce((sum, weight, at) => {
    const value = colour[at] ?? 0
    return sum + weight * (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4)
  }, 0.05)
function contrast(text: string, ground: string) {
  const [below, above] = [channels(ground), channels(text)]
  const seen = above.map((value, at) => value * (above[3] ?? 1) + (below[at] ?? 0) * (1 - (above[3] ?? 1)))
  const [darker = 1, lighter = 1] = [luminance(seen), luminance(below)].sort((one, other) => one - other)
  return lighter / darker
}
const unread = /::placeholder|:disabled|data-disabled|aria-disabled/
for (const file of filesIn('src', /\.css$/))
  for (const [, selector = '', rule = ''] of read(file).matchAll(/([^{}]*)\{([^{}]*)/g)) {
    const [, text = ''] = /^ *color: var\((--[\w-]+)\);$/m.exec(rule) ?? []
    const colours = palette.get(text)
    if (!colours?.[0] || unread.test(selector)) continue
    const [, own = ''] = /^ *background(?:-color)?: var\((--[\w-]+)\)/m.exec(rule) ?? []
    const isKnown = palette.get(own)?.[0]?.length === 7
    // White words lie on something dark, which another rule may draw, and signs may be paler than words.
    if (!isKnown && /^--(on|icon|dialog-icon|progress)-/.test(text)) continue
    const grounds = isKnown ? [own] : ['--background', '--surface']
    const ratio = Math.min(
      ...grounds.flatMap((ground) =>
        colours.map((colour, theme) => contrast(colour, palette.get(ground)?.[theme] ?? '')),
      ),
    )
    if (ratio < 4.5)
      problems.push(`${file}: words in ${text} on ${grounds.join(' or ')} have a contrast of ${ratio.toFixed(1)} only`)
  }

// Texts follow the phone's text size. One that is fitted into a place may have a limit in pixels beside its rem.
const textSize = /\b(?:font-size|line-height|font): *([^;]*?\b([\d.]+)px[^;]*)/g
for (const file of filesIn('src', /\.css$/))
  for (const [declaration, value, pixels] of read(file).matchAll(textSize))
    if (!value?.includes('rem')) problems.push(`${file}: ${declaration}: write ${Number(pixels) / 16}rem`)
for (const file of filesIn('src', /\.tsx$/))
  for (const [declaration] of read(file).matchAll(/\bfontSize: *(?:\d|['"`][^'"`]*px)/g))
    problems.push(`${file}: ${declaration}…: write it in rem`)

// All screens share the corners and text sizes of `ui/theme/measures.css`. What needs others says why on the same line.
const measures = read(join('src', 'ui', 'theme', 'measures.css'))
const shared = {
  'border-radius': new Set(measures.match(/\b\d+px/g)),
  'font-size': new Set(measures.match(/\b[\d.]+rem/g)),
}
const measure = /\b(?:border-(?:\w+-\w+-)?(radius)|font-(size)): *([^;]*);(.*)/g
for (const file of filesIn('src', /\.css$/))
  for (const [declaration, radius, , value, remark] of read(file).matchAll(measure)) {
    const sizes = value?.match(radius ? /\b\d+(?:\.\d+)?px/g : /\b[\d.]+rem/g) ?? []
    // Small corners belong to small marks.
    const isOwn = (size: string) =>
      radius ? Number.parseFloat(size) > 6 && !shared['border-radius'].has(size) : !shared['font-size'].has(size)
    if (sizes.some(isOwn) && !remark?.includes('/*'))
      problems.push(`${file}: ${declaration} isn't among the measures of src/ui/theme/measures.css`)
  }

// Each language has its own way to divide short texts into lines: a balanced line would end within a Chinese word.
for (const file of filesIn('src', /\.css$/))
  for (const [rule] of read(file).matchAll(/[^{}]*\btext-wrap: (?:balance|var)\b[^{}]*/g))
    if (!/text-wrap: var\(--even-lines\)/.test(rule) || !/word-break: var\(--whole-words\)/.test(rule))
      problems.push(`${file}: write \`text-wrap: var(--even-lines)\` and \`word-break: var(--whole-words)\` together`)

// Whatever is inserted anywhere may be the neighbour that `li + li` speaks of: the browser then gives all that lies in the
// same parent a new style, such as the rows of a list with each one that scrolls in. So it does for `[aria-current] ~ *`
// wherever that attribute changes.
const anyNeighbour = /(?:^|[\s>(,])(?:\*|[a-z]\w*)(?::[^\s{]+)? [+~] [^{};]*(?=\{)|\S+\] [+~] \*[^{};]*(?=\{)/gm
for (const file of filesIn('src', /\.css$/))
  for (const [selector] of read(file).matchAll(anyNeighbour))
    problems.push(`${file}: "${selector.trim()}" slows down every list: write :not(:first-child), or name a class`)

const knownVariables = new Set(
  filesIn('src', /\.(css|tsx?)$/).flatMap((file) =>
    [...read(file).matchAll(/(--[a-z0-9-]+)['"\]]*:/g)].map((m) => m[1]),
  ),
)
for (const file of filesIn('src', /\.(css|tsx)$/))
  for (const [, name] of read(file).matchAll(/var\((--[a-z0-9-]+)\)/g))
    if (!knownVariables.has(name)) problems.push(`${file}: nobody sets ${name}`)

// A class that no sheet defines draws nothing, and says nothing.
for (const file of filesIn('src', /\.tsx$/)) {
  const source = read(file)
  for (const [, name, path] of source.matchAll(/import (\w+) from '([^']+\.module\.css)'/g)) {
    const sheet = path?.startsWith('#/') ? join('src', path.slice(2)) : join(dirname(file), path ?? '')
    if (!existsSync(join(root, sheet))) continue // the compiler says so
    const defined = new Set([...read(sheet).matchAll(/\.([a-zA-Z_][\w-]*)/g)].map((match) => match[1]))
    for (const [, used] of source.matchAll(new RegExp(`\\b${name}\\.([a-zA-Z_]\\w*)`, 'g')))
      if (!defined.has(used)) problems.push(`${file}: ${relative(dirname(file), sheet)} has no class ${used}`)
  }
}

// Lint sees circles of files only; folders in a circle can't be understood, or taken out, one by one.
const order = /^config < .*?(?=\n```)/ms.exec(read('docs/architecture.md'))?.[0].split(/\s*<\s*/) ?? []
for (const file of filesIn('src/model', /\.tsx?$/)) {
  if (/\.test\.|testing\./.test(file)) continue
  const folder = relative(join('src', 'model'), dirname(file)).replaceAll('\\', '/').split('/')[0] ?? ''
  if (!order.includes(folder)) problems.push(`${file}: its folder isn't in the order of docs/architecture.md`)
  for (const [, other = ''] of read(file).matchAll(/['"]#\/model\/(\w+)/g))
    if (order.indexOf(other) > order.indexOf(folder))
      problems.push(`${file}: model/${folder} comes before model/${other}`)
}

// What waits in an outbox that isn't named there is only sent once its page opens again, and gets lost with a sign-out.
const sendWhatWaits = join('src', 'model', 'account', 'sendWhatWaits.ts')
const senders = read(sendWhatWaits)
for (const file of filesIn('src', /\.tsx?$/)) {
  if (/\.test\./.test(file) || file.startsWith(join('src', 'data'))) continue
  const name = relative('src', file)
    .replace(/\.tsx?$/, '')
    .replaceAll('\\', '/')
  if (/\boutboxes\.open\(/.test(read(file)) && !senders.includes(`'#/${name}'`))
    problems.push(`${file}: its outbox is missing in ${sendWhatWaits}`)
}

// The number is a migration's name in the database, which refuses a second one of it and doesn't start.
const migrations = new Map<string, string>()
for (const file of filesIn('supabase/migrations', /\.sql$/).sort()) {
  const number = /(\d{14})_\w+\.sql$/.exec(file)?.[1]
  const other = number && migrations.get(number)
  if (!number) problems.push(`${file}: its name must begin with a number of 14 digits and "_"`)
  else if (other) problems.push(`${file}: has the number of ${other}`)
  else migrations.set(number, file)
}

// Whoever wrote what the app is made of is named in it.
if (!existsSync(creditsFile) || readFileSync(creditsFile, 'utf8') !== makeCredits())
  problems.push('The acknowledgements are out of date: npm run credits')

for (const problem of problems) console.error(problem)
if (problems.length > 0) process.exit(1)
