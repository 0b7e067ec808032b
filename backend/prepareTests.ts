import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { published } from './articles/published'
import { builtFolder, ensureApp } from './build'
import shareProject from './hosted/shareProject'
import { startBackend } from './server'

/** Runs before all browser tests. They get a copy of the app, since somebody may build it anew while they run. */
export default async function prepareTests() {
  const endProject = await shareProject()
  const opening = fetch(`${process.env.TAVRINO_DATA_URL}/auth/v1/health`) // every test's app asks for a session at once
  await ensureApp()
  const copy = mkdtempSync(join(tmpdir(), 'tavrino-app-'))
  cpSync(builtFolder, copy, { recursive: true })
  process.env.APP_UNDER_TEST = copy
  await Promise.all([opening, prepareSounds()])
  return async () => {
    await endProject()
    rmSync(copy, { recursive: true, force: true })
  }
}

/** The articles that several tests hear: made by all of them at once, the sounds would take longer than the app waits. */
const heard = ['The Red Kite', "Yesterday's Rice", 'The Wrong Train']

/** A machine makes the sound of an article when it is first wanted, and keeps it. */
async function prepareSounds() {
  const backend = await startBackend()
  for (const { id, title, revision } of published.values())
    if (heard.includes(title ?? '')) await fetch(`${backend.url}/assets-host/articles/${id}/${revision}.mp3`)
  await backend.close()
}
