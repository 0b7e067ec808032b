/*
 * Uploads films in parts and checks what reaches the server and what stays on the device. The
 * first test breaks the connection in the middle of an upload and compares the stored film with
 * the one chosen. The second runs the developer's benchmark, whose page is given small sizes
 * beforehand, and then looks into the browser's own file system for leftovers.
 */
import { createHash, randomBytes } from 'node:crypto'
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, openAsDeveloper, test } from './fixture'

const megabyte = 1024 * 1024

test('a large film goes on after a tunnel with the part that had not arrived', async ({ page, context, backend }) => {
  // 12 MB is above the threshold of 5 MB set below, and parts of 2 MB make six of them. Random
  // bytes differ from part to part, so a lost or misplaced one would show.
  const film = randomBytes(12 * megabyte)
  backend.behave('/v5/app/config', {
    change: (usual) => {
      const serverConfig = { ...usual.serverConfig, chunkUploadThreshold: 5 * megabyte, chunkSize: 2 * megabyte }
      return { ...usual, serverConfig }
    },
  })
  // The two rules work together: the later one lets four parts through, and after that the first
  // one breaks each further part until `leaveTunnel()`.
  const leaveTunnel = backend.behave('POST /upload/part', { breakAfter: 0 })
  backend.behave('POST /upload/part', { times: 4 })
  const parts = () => backend.received('POST /upload/part').map(({ query }) => query.partNumber)

  await page.goto('/articles')
  await page.getByRole('button', { name: 'New article' }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Audio or video' }).click()
  await (await chooser).setFiles([
    { name: 'My clock.mp4', mimeType: 'video/mp4', buffer: film },
    {
      name: 'My clock.srt',
      mimeType: 'application/x-subrip',
      buffer: Buffer.from('1\n00:00:00,500 --> 00:00:02,000\nThe old clock stopped.\n'),
    },
  ])
  await expect.poll(parts).toContain('5')
  // Going offline and back tells the page that the network has returned. The rule is lifted in
  // between, so that the next attempt succeeds.
  await context.setOffline(true)
  leaveTunnel()
  await context.setOffline(false)

  await expect.poll(() => backend.received('POST /v1/learn/article/createByUrl')).toHaveLength(1)
  // The part that broke may be sent more than once and is left out. The others must have been sent
  // exactly once.
  expect(parts().filter((number) => number !== '5')).toEqual(['1', '2', '3', '4', '6'])
  const name = createHash('sha256').update(film).digest('hex')
  const stored = await fetch(`${backend.url}/assets-host/uploads/${name}.mp4`)
  expect(Buffer.from(await stored.arrayBuffer()).equals(film)).toBe(true)
})

/** The benchmark's page, with files that take no time. */
async function openBenchmark(page: Page) {
  await openAsDeveloper(page, '/dev')
  // The options have to lie in the browser's private file system before the benchmark is opened.
  // 300,000 bytes in parts of 100,000 make three.
  await page.evaluate(async () => {
    let folder = await navigator.storage.getDirectory()
    for (const name of ['files', 'documents']) folder = await folder.getDirectoryHandle(name, { create: true })
    const options = await (await folder.getFileHandle('upload_test_options.json', { create: true })).createWritable()
    await options.write(JSON.stringify({ testFileSize: 300_000, chunkSize: 100_000 }))
    // What was written gets into the file only on closing.
    await options.close()
  })
  await page.getByRole('button', { name: 'R2 上传测试' }).click()
}

/** What lies in the folder of the app's temporary files. Nothing is known while the app removes the folder itself. */
const temporaryFiles = (page: Page) =>
  page.evaluate(async () => {
    const files = await (await navigator.storage.getDirectory()).getDirectoryHandle('files')
    // No such folder counts as no files, and the list stays empty.
    const folder = await files.getDirectoryHandle('temp').catch(() => undefined)
    const names: string[] = []
    try {
      for await (const name of folder?.keys() ?? []) names.push(name)
      return names
    } catch {
      return undefined
    }
  })

test('the benchmark compares three ways, keeps a record and leaves no file behind', async ({ page, backend }) => {
  await openBenchmark(page)
  const run = page.getByRole('button', { name: '运行完整对比测试' })
  await run.click()
  const result = page.getByRole('region', { name: '三种模式' })
  await expect(result.getByRole('img', { name: '成功' })).toHaveCount(3)
  await expect(result).toContainText('建议：')
  expect(await temporaryFiles(page)).toEqual([])
  await checkAccessibility(page)
  await page.getByRole('button', { name: '测试记录' }).click()
  await expect(page.getByRole('dialog')).toContainText('共 1 条')
  await page.getByRole('button', { name: '关闭' }).click()

  // The upload never gets an answer, so its file stays until the reload cuts the run short. The
  // app must then clear it away when it starts again.
  backend.behave('/upload/*', { delayMs: Number.POSITIVE_INFINITY })
  await run.click()
  await expect.poll(() => temporaryFiles(page)).toHaveLength(1)
  await page.reload()
  await expect.poll(() => temporaryFiles(page)).toEqual([])
})
