import { expect, test } from 'vitest'
import { FileDownloadManager } from '#/data/downloads/FileDownloadManager'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { StorageCleaner } from './StorageCleaner'

function start(reset = async () => {}) {
  const files = new FakeFiles()
  const preferences = new FakePreferences()
  const done: string[] = []
  const note = (what: string) => async () => void done.push(what)
  const cleaner = new StorageCleaner(
    new FileDownloadManager({ files, preferences } as never),
    { reset: () => reset().then(note('databases')) },
    { stop: note('download'), removeLeftovers: note('leftovers') },
    { switchLanguageDict: (language) => note(language)().then(() => 'done') },
    { clear: note('history') },
  )
  return { cleaner, files, preferences, done }
}

test('removes copies of what the servers have, and nothing else', async () => {
  const { cleaner, files, preferences, done } = start()
  for (const path of ['article/1.json', 'voiceCache/a.mp3', 'recordings/mine.webm']) {
    await files.write(`documents/${path}`, 'x')
    preferences.setJson(`file_metadata_documents/${path}`, { etag: '"1"' })
  }
  await cleaner.clearCaches()
  expect([[...files.files.keys()], done]).toEqual([['documents/recordings/mine.webm'], ['leftovers']])
  expect(preferences.keys()).toEqual(['file_metadata_documents/recordings/mine.webm'])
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
