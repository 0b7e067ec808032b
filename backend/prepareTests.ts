import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { builtFolder, ensureApp } from './build'
import shareProject from './hosted/shareProject'

/** Runs before all browser tests. They get a copy of the app, since somebody may build it anew while they run. */
export default async function prepareTests() {
  const endProject = await shareProject()
  const opening = fetch(`${process.env.TAVRINO_DATA_URL}/auth/v1/health`) // every test's app asks for a session at once
  await ensureApp()
  const copy = mkdtempSync(join(tmpdir(), 'tavrino-app-'))
  cpSync(builtFolder, copy, { recursive: true })
  process.env.APP_UNDER_TEST = copy
  await opening
  return async () => {
    await endProject()
    rmSync(copy, { recursive: true, force: true })
  }
}
