import { expect, test } from 'vitest'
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
    const locale = { state: { requestLocale: app, selectedLocaleCode: null }, getSystemLocale: () => phone as 'en' }
    await startInChinese({ isFirstLaunchApp }, locale, dictionary)
    return dictionary.dbLanguage
  }
  expect(await run(true)).toBe(expected)
  expect(await run(false)).toBe(first)
})
