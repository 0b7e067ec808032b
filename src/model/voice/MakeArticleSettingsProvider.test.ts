import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { MakeArticleSettingsProvider } from './MakeArticleSettingsProvider'

const url = 'https://api.example.com/voice-samples/me.m4a'
const own = { id: 'my_voice_1', name: 'My Voice', url }

/** The learner's cloned voices, as they are known. */
const userVoices = (status: 'loading' | 'ready', isDeletable = true) => ({
  state: { status, voices: status === 'ready' ? [own] : [] },
  remove: async () => isDeletable,
})

test.each([
  [undefined, null, ['A1', 'Abigail', false]],
  [undefined, 'B2', ['B2', 'Abigail', false]],
  ['{"englishLevel":"B1"}', 'B2', ['B1', 'Abigail', false]],
  ['{"englishLevel":"Z9","voiceTone":"Emily","isManualFormat":true}', 'B2', ['A1', 'Emily', true]],
  ['{"englishLevel":1}', 'B2', ['B2', 'Abigail', false]],
  [`{"voiceTone":"${url}"}`, null, ['A1', url, false]],
  ['{"voiceTone":"https://api.example.com/deleted.m4a"}', null, ['A1', 'Abigail', false]],
])('stored %s and a learner of level %s make articles in %j', (stored, vocabularyLevel, expected) => {
  const preferences = new FakePreferences(stored === undefined ? {} : { make_article_settings: stored })
  const profile = { state: { user: { vocabularyLevel } } }
  const settings = new MakeArticleSettingsProvider(preferences, profile, userVoices('ready'))
  expect([settings.englishLevel, settings.voice, settings.isManualFormat]).toEqual(expected)
  settings.updateEnglishLevel('C1')
  expect(preferences.getJson('make_article_settings')).toMatchObject({ englishLevel: 'C1' })
})

test('a cloned voice reads before the learner’s voices are known; when it is deleted, the usual one does', async () => {
  const make = (voices: ReturnType<typeof userVoices>) => {
    const preferences = new FakePreferences({ make_article_settings: `{"voiceTone":"${url}"}` })
    return new MakeArticleSettingsProvider(preferences, { state: { user: null } }, voices)
  }
  expect(make(userVoices('loading')).voice).toBe(url)

  const failing = make(userVoices('ready', false))
  expect(await failing.deleteUserVoiceTone(url)).toBe(false)
  expect(failing.voice).toBe(url)

  const settings = make(userVoices('ready'))
  expect(await settings.deleteUserVoiceTone('https://api.example.com/other.m4a')).toBe(true)
  expect(settings.voice).toBe(url)
  expect(await settings.deleteUserVoiceTone(url)).toBe(true)
  expect(settings.voice).toBe('Abigail')
})
