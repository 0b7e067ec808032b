import { expect, test } from 'vitest'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { AppResetService } from './AppResetService'

async function start({ isTaken = false } = {}) {
  const preferences = new FakePreferences({ locale: 'ja', device_id: 'x', profile: '{}' })
  const secrets = new FakeSecrets()
  await secrets.setItem('profile', 'a token')
  const files = new FakeFiles()
  await files.write('documents/voiceCache/a.mp3', 'x'.repeat(1000))
  await files.write('temp/film.mp4', 'x'.repeat(536))
  const done: string[] = []
  const reset = (what: string, answer?: unknown) => async () => {
    done.push(what)
    return answer as never
  }
  const service = new AppResetService(
    preferences,
    secrets,
    { reset: reset('profile', true) },
    {
      async reset(isEverything) {
        if (isTaken) throw new Error('open in another tab')
        preferences.set('dbVersion_dict_search.db', '4')
        done.push(isEverything ? 'all databases' : 'some databases')
      },
    },
    files,
    { remove: (folder) => files.remove(folder) },
    { stop: reset('download') },
    { restart: () => void done.push('restart') },
  )
  return { service, preferences, secrets, files, done }
}

test('forgets everything but the language of the interface', async () => {
  const { service, preferences, secrets, files, done } = await start()
  expect(await service.getDataSizeEstimate()).toBe('1.5 KB')
  await service.resetToFirstLaunch()
  expect(await service.getDataSizeEstimate()).toBe('0 B')
  expect([files.files.size, secrets.values.size]).toEqual([0, 0])

  preferences.set('downloads', 'noted by a download that still ran')
  service.navigateToWelcome()
  expect(Object.fromEntries(preferences.values)).toEqual({ locale: 'ja', 'dbVersion_dict_search.db': '4' })
  expect(done).toEqual(['download', 'all databases', 'profile', 'restart'])
})

test('a file in use keeps nothing else', async () => {
  const { service, files } = await start()
  const remove = files.remove.bind(files)
  files.remove = (path) => (path === 'documents' ? Promise.reject(new Error('busy')) : remove(path))
  await service.resetToFirstLaunch()
  expect([...files.files.keys()]).toEqual(['documents/voiceCache/a.mp3'])
})

test('nothing is forgotten while another tab holds the databases', async () => {
  const { service, preferences, secrets, files } = await start({ isTaken: true })
  await expect(service.resetToFirstLaunch()).rejects.toThrow('another tab')
  expect([preferences.values.size, secrets.values.size, files.files.size]).toEqual([3, 1, 2])
})
