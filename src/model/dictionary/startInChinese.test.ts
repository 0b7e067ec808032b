import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { startInChinese } from './startInChinese'

test.each([
  ['en_US', 'en', 'zh_CN', 'zh_CN'],
  ['en_US', 'zh_CN', 'en', 'zh_CN'],
  ['en_US', 'zh_CN', 'zh_TW', 'zh_CN'],
  ['en_US', 'en', 'zh_TW', 'zh_TW'],
  ['en_US', 'ja', 'en', 'en_US'],
  ['ja', 'zh_CN', 'zh_CN', 'ja'],
])('with the dictionary in %s, the app in %s and the phone in %s it speaks %s', async (first, app, phone, expected) => {
  const run = async (isFirstLaunchApp: boolean) => {
    const dictionary = {
      dbLanguage: first,
      setDbLanguage: async (language: string) => {
        dictionary.dbLanguage = language
      },
    }
    const switchLanguageDict = async (language: string) => {
      dictionary.dbLanguage = language
      return 'done' as const
    }
    const locale = { state: { requestLocale: app, selectedLocaleCode: null }, getSystemLocale: () => phone as 'en' }
    await startInChinese({ isFirstLaunchApp }, locale, dictionary, { switchLanguageDict }, new FakePreferences())
    return dictionary.dbLanguage
  }
  expect(await run(true)).toBe(expected)
  expect(await run(false)).toBe(first)
})

test('a phone in Traditional Chinese gets its language with the start at which the file comes', async () => {
  const dictionary = {
    dbLanguage: 'en_US',
    setDbLanguage: async (language: string) => {
      dictionary.dbLanguage = language
    },
  }
  const locale = {
    state: { requestLocale: 'zh_TW', selectedLocaleCode: null },
    getSystemLocale: () => 'zh_TW' as const,
  }
  const preferences = new FakePreferences()
  const start = async (answer: 'failed' | 'done') => {
    const switchLanguageDict = async (language: string) => {
      if (answer === 'done') dictionary.dbLanguage = language
      return answer
    }
    await startInChinese({ isFirstLaunchApp: true }, locale, dictionary, { switchLanguageDict }, preferences)
    return dictionary.dbLanguage
  }
  expect([await start('failed'), await start('failed'), await start('done')]).toEqual(['zh_CN', 'zh_CN', 'zh_TW'])
  dictionary.dbLanguage = 'zh_CN' // the learner's own choice now
  expect(await start('done')).toBe('zh_CN')
})
