import { createHash, randomBytes } from 'node:crypto'
import { expect, test } from './fixture'

const megabyte = 1024 * 1024

test('a large film goes on after a tunnel with the part that had not arrived', async ({ page, context, backend }) => {
  const film = randomBytes(12 * megabyte)
  backend.behave('/v5/app/config', {
    change: (usual) => {
      const serverConfig = { ...usual.serverConfig, chunkUploadThreshold: 5 * megabyte, chunkSize: 2 * megabyte }
      return { ...usual, serverConfig }
    },
  })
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
  await context.setOffline(true)
  leaveTunnel()
  await context.setOffline(false)

  await expect.poll(() => backend.received('POST /v1/learn/article/createByUrl')).toHaveLength(1)
  expect(parts().filter((number) => number !== '5')).toEqual(['1', '2', '3', '4', '6'])
  const name = createHash('sha256').update(film).digest('hex')
  const stored = await fetch(`${backend.url}/assets-host/uploads/${name}.mp4`)
  expect(Buffer.from(await stored.arrayBuffer()).equals(film)).toBe(true)
})
