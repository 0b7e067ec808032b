import { expect, test } from 'vitest'
import { FakeFiles } from '#/platform/Files'
import { StorageCleaner } from './StorageCleaner'

function start(reset = async () => {}) {
  const files = new FakeFiles()
  const done: string[] = []
  const note = (what: string) => async () => void done.push(what)
  const cleaner = new StorageCleaner(
    files,
    { reset: () => reset().then(note('databases')) },
    { stop: note('download'), removeLeftovers: note('leftovers') },
    { switchLanguageDict: (language) => note(language)().then(() => 'done') },
    { clear: note('history') },
  )
  return { cleaner, files, done }
}

test('removes copies of what the servers have, and nothing else', async () => {
  const { cleaner, files, done } = start()
  for (const path of ['article/1.json', 'voiceCache/a.mp3', 'recordings/mine.webm'])
    await files.write(`documents/${path}`, 'x')
  await cleaner.clearCaches()
  expect([[...files.files.keys()], done]).toEqual([['documents/recordings/mine.webm'], ['leftovers']])
})

test('stops the download before it empties the databases', async () => {
  const { cleaner, done } = start()
  await cleaner.clearDatabases()
  expect(done).toEqual(['download', 'databases', 'leftovers', 'history', 'en_US'])
})

test('forgets nothing while another tab holds the databases', async () => {
  const { cleaner, done } = start(() => Promise.reject(new Error('another tab')))
  await expect(cleaner.clearDatabases()).rejects.toThrow('another tab')
  expect(done).toEqual(['download'])
})
