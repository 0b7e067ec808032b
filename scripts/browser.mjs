// Which Chromium the tests drive: CHROMIUM_PATH, else one on PATH or in its usual place, else the one setup.mjs unpacked.
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

export const unpacked = join(import.meta.dirname, '../browser/.cache/chrome')
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge',
]
const usual = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]

export function findBrowser() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH
  const onPath = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)))
  return [...onPath, ...usual, unpacked].find((file) => existsSync(file))
}
