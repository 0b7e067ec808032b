import { execSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/**
 * Installs a folder's packages when they are missing or stale. Their own install scripts run only where one compiles
 * what the package is made of. It may use nothing but Node's own modules.
 */
export function install(folder, hasToCompile = false) {
  const key = createHash('sha256')
    .update(readFileSync(join(folder, 'package-lock.json')))
    .update(process.platform + process.arch)
    .digest('hex')
  const mark = join(folder, 'node_modules/.installed')
  if (existsSync(mark) && readFileSync(mark, 'utf8') === key) return
  console.log(`Installing packages in ${folder} ...`)
  const options = `--include=dev --no-audit --no-fund --loglevel=error${hasToCompile ? '' : ' --ignore-scripts'}`
  execSync(`npm ci ${options}`, { cwd: folder, stdio: 'inherit' })
  writeFileSync(mark, key)
}
