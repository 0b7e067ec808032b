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

/** Only workers have it, and so do their types. */
declare const FileSystemSyncAccessHandle: {
  prototype: { write(bytes: Uint8Array, place?: object): number; flush(): void }
}

/** Stands before the databases' own code and stops it for ever when half of a change has reached the file. */
function dieInTheMiddle() {
  const { write, flush } = FileSystemSyncAccessHandle.prototype
  let journal: unknown
  let changes = 0
  let writesLeft = Number.POSITIVE_INFINITY
  FileSystemSyncAccessHandle.prototype.write = function (bytes, place) {
    if (writesLeft-- === 0) {
      console.log('The browser dies.')
      for (;;);
    }
    const start = new TextDecoder().decode(bytes.subarray(0, 100))
    if (start.startsWith('/userData.db~') && start.includes('-journal')) journal ??= this
    return write.call(this, bytes, place)
  }
  FileSystemSyncAccessHandle.prototype.flush = function () {
    flush.call(this)
    if (this === journal && ++changes === 3) writesLeft = 1 // the third one is the first to take several writes
  }
}

test('a browser that dies in the middle of a change damages nothing', async ({ page, context }) => {
  const code = /\/Databases\.worker/
  await context.route(code, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: `(${dieInTheMiddle})();${await response.text()}` })
  })
  const death = page.waitForEvent('console', (message) => message.text() === 'The browser dies.')
  await page.goto('/home/dictionary')
  await death
  await page.close()
  await context.unroute(code)

  const next = await context.newPage()
  // The rest of the app is only asked for when all databases are open.
  const areOpen = next.waitForEvent('console', (message) => message.text().includes('Service Worker'))
  await next.goto('/home/dictionary')
  await areOpen
  await expect(next.getByRole('searchbox')).toBeVisible()
  await expect(next.getByText('Some of your data on this device was damaged and is lost.')).toHaveCount(0)
})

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
