/*
 * Runs the plugin's two hooks by hand on a temporary folder and looks for the `sw.js` they leave
 * there.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { serviceWorker } from './serviceWorker'

test.each([
  ['a whole path', (folder: string) => folder],
  ['a path from the root', (folder: string) => relative(process.cwd(), folder)],
])('the service worker lies beside the built app, wherever that is: %s', (_, outDirOf) => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-build-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  writeFileSync(join(folder, 'app.js'), '')
  const plugin = serviceWorker([]) as unknown as { configResolved(config: object): void; writeBundle(): void }
  // Has to come before `writeBundle`, which would otherwise read `dist`. A relative path is
  // resolved against this root, so both forms lead to the temporary folder.
  plugin.configResolved({ root: process.cwd(), build: { outDir: outDirOf(folder) } })
  plugin.writeBundle()
  expect(existsSync(join(folder, 'sw.js'))).toBe(true)
})
