import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

/** Writes nonsense over one of the databases, as a failing memory does. */
async function damage(page: Page, name: string) {
  await page.goto('/assets/l10n/intl_en.json') // where no app has them open
  const write = async (name: string) => {
    let folder = await navigator.storage.getDirectory()
    for (const part of ['databases', '.opaque']) folder = await folder.getDirectoryHandle(part)
    const files: FileSystemFileHandle[] = []
    for await (const handle of folder.values()) {
      if (!(handle instanceof FileSystemFileHandle)) continue
      const start = await (await handle.getFile()).slice(0, 512).text()
      if (start.startsWith(`/${name}~`) && !start.includes('-journal')) files.push(handle)
    }
    for (const file of files) {
      const writable = await file.createWritable({ keepExistingData: true })
      await writable.write({ type: 'write', position: 4096, data: new Uint8Array(4096).fill(0x5a) })
      await writable.close()
    }
    return files.length
  }
  // The app that was just closed holds its files for a moment.
  await expect(async () => expect(await page.evaluate(write, name)).toBe(1)).toPass()
}

test('lost data of the learner are said, a repaired dictionary is not', async ({ page }) => {
  const find = async () => {
    await page.goto('/word/search')
    await page.getByRole('searchbox').fill('appl')
    await expect(page.getByRole('button', { name: 'apply' })).toBeVisible()
  }
  const notice = page.getByText('Some of your data on this device was damaged and is lost.')
  await find()
  await damage(page, 'dict_search.db')
  await find()
  await expect(notice).toHaveCount(0)

  await damage(page, 'userData.db')
  await page.goto('/home/dictionary')
  await expect(notice).toBeVisible()
  await page.getByRole('button', { name: 'Got it' }).click()
  await find()
})
