import { expect, test } from 'vitest'
import { generateCacheFilePath } from '#/platform/cachePaths'
import { FakeFiles } from '#/platform/Files'
import { VideoFiles } from './VideoFiles'

const address = 'https://films.example/a/talk.mp4'
const fileMimeType = 'video/mp4'
const film = 'film '.repeat(20)

function setUp(isReachable = true) {
  const files = new FakeFiles()
  const asked: string[] = []
  const videos = new VideoFiles(files, {
    async downloadFile(url, options) {
      asked.push(url)
      if (!isReachable) return undefined
      const path = generateCacheFilePath(url, options)
      await files.write(path, film)
      return path
    },
  })
  const find = async (path: string) => {
    const found = await videos.find(path, fileMimeType)
    return found instanceof Blob ? `file: ${await found.text()}` : found
  }
  return { files, asked, find }
}

test('a film is downloaded once and found again', async () => {
  const { asked, find } = setUp()
  expect(await find(address)).toBe(`file: ${film}`)
  expect(await find(address)).toBe(`file: ${film}`)
  expect(asked).toEqual([address])
})

test('a film that cannot be downloaded is played from its address', async () => {
  expect(await setUp(false).find(address)).toBe(address)
})

test('a path is read on the phone, and nothing is found where the file is gone', async () => {
  const { files, asked, find } = setUp()
  await files.write('documents/mine.mp4', 'mine')
  expect(await find('documents/mine.mp4')).toBe('file: mine')
  expect(await find('documents/gone.mp4')).toBeUndefined()
  expect(asked).toEqual([])
})
