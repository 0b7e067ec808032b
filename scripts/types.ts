/**
 * Checks the types as `tsc` does, and one thing more: that no effect returns what a call happens to give, as in
 * `useEffect(() => list.scrollTo(0, 0))`. React calls whatever an effect returns as its clean-up. Its types let `void` pass,
 * and browsers that are newer than the compiler return promises there: the page breaks. Write `() => void list.scrollTo(0, 0)`.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { API, formatDiagnostics } from 'typescript/sync'

const root = join(import.meta.dirname, '..')
const config = join(root, 'tsconfig.json')
const reactTypes = join(root, 'node_modules/@types/react/index.d.ts')

const loose = 'type EffectCallback = () => void | Destructor'
const text = readFileSync(reactTypes, 'utf8')
const strictText = text.replace(loose, loose.replace('void', 'undefined'))
if (strictText === text) throw new Error(`${reactTypes} says in another way what effects return`)

const compiler = new API({ cwd: root })
const project = compiler.createSnapshot({ openProjects: [config] })
compiler.runWithTemporaryFileUpdate(project, reactTypes, strictText, (strict) => {
  const program = strict.getConfiguredProject(config)?.program
  if (!program) throw new Error(`The compiler can't read ${config}`)
  const problems = [
    ...program.getConfigFileParsingDiagnostics(),
    ...program.getProgramDiagnostics(),
    ...program.getSyntacticDiagnostics(),
    ...program.getGlobalDiagnostics(),
    ...program.getSemanticDiagnostics(),
  ]
  process.stderr.write(formatDiagnostics(problems, compiler))
  if (problems.length > 0) process.exitCode = 1
})
compiler.close()
