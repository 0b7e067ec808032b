import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { MakeArticleSettingsProvider } from './MakeArticleSettingsProvider'

test.each([
  [undefined, null, ['A1', 'Abigail', false]],
  [undefined, 'B2', ['B2', 'Abigail', false]],
  ['{"englishLevel":"B1"}', 'B2', ['B1', 'Abigail', false]],
  ['{"englishLevel":"Z9","voiceTone":"Emily","isManualFormat":true}', 'B2', ['A1', 'Emily', true]],
  ['{"englishLevel":1}', 'B2', ['B2', 'Abigail', false]],
])('stored %s and a learner of level %s make articles in %j', (stored, vocabularyLevel, expected) => {
  const preferences = new FakePreferences(stored === undefined ? {} : { make_article_settings: stored })
  const settings = new MakeArticleSettingsProvider(preferences, { state: { user: { vocabularyLevel } } })
  expect([settings.englishLevel, settings.voiceTone.id, settings.isManualFormat]).toEqual(expected)
  settings.updateEnglishLevel('C1')
  expect(preferences.getJson('make_article_settings')).toMatchObject({ englishLevel: 'C1' })
})
