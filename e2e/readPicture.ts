import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { PNG } from 'pngjs'
import decodeQR from 'qr/decode.js'

/** What the learner gets by a tap: the size of the picture, and where its code leads. */
export async function savePicture(page: Page, button: string) {
  const saving = page.waitForEvent('download')
  await page.getByRole('button', { name: button, exact: true }).click()
  const file = await saving
  const { width, height, data } = PNG.sync.read(await readFile(await file.path()))
  return { name: file.suggestedFilename(), width, height, link: decodeQR({ width, height, data }) }
}
