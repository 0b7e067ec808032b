/**
 * Writes the list of the page of acknowledgements: every package that ends up in the app, the sources of the dictionary
 * and of the icons. `npm run credits` after a change of packages; `npm run check` says when it is due.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

interface Credit {
  name: string
  version: string
  description: string
  homepage: string
  license: string
}

const root = join(import.meta.dirname, '..')
const readJson = (file: string) => JSON.parse(readFileSync(join(root, file), 'utf8'))

export const creditsFile = join(root, 'public/assets/data/packages.json')

/** Licences are written for 80 columns, which a phone hasn't got: lines that only wrap become one. */
const unwrap = (text: string) => text.trim().replace(/(?<=[^\n]{40})[ \t]*\n(?=[ \t]*[a-zA-Z"(])[ \t]*/g, ' ')

function creditOf(folder: string): Credit {
  const { name, version, description = '', homepage = '', license } = readJson(join(folder, 'package.json'))
  const text = readdirSync(join(root, folder)).find((file) => /^licen[cs]e/i.test(file))
  return {
    name,
    version,
    description,
    homepage,
    license: text ? unwrap(readFileSync(join(root, folder, text), 'utf8')) : license,
  }
}

/** The notices of the data have to go with every copy of it. */
function withNotice(credit: Credit): Credit {
  const line = '='.repeat(80)
  const sections = readFileSync(join(root, 'NOTICE'), 'utf8').split(`${line}\n`)
  const heading = sections.findIndex((text, index) => index % 2 === 1 && text.startsWith(credit.name))
  return heading < 0 ? credit : { ...credit, license: unwrap(sections[heading + 1] ?? '') }
}

/** Where the app's packages lie, with all that they need; those of the backend stay on its machine. */
function appPackages(): string[] {
  const packages: Record<string, { dependencies?: object }> = readJson('package-lock.json').packages
  const found = new Set<string>()
  const follow = (from: string) => {
    for (const name of Object.keys(packages[from]?.dependencies ?? {})) {
      const nested = `${from}/node_modules/${name}`
      const folder = nested in packages ? nested : `node_modules/${name}`
      if (found.has(folder)) continue
      found.add(folder)
      follow(folder)
    }
  }
  follow('')
  return [...found].sort()
}

export function makeCredits(): string {
  const dependencies: Credit[] = [
    ...readJson('scripts/dictionary/credits.json').map(withNotice),
    ...readJson('scripts/icons/credits.json'),
    ...appPackages().map(creditOf),
  ]
  const isFirst = ({ name }: Credit, index: number) => dependencies.findIndex((other) => other.name === name) === index
  return `${JSON.stringify({ dependencies: dependencies.filter(isFirst) }, null, 2)}\n`
}

if (process.argv[1] === import.meta.filename) writeFileSync(creditsFile, makeCredits())
