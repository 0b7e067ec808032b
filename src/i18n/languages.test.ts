import { expect, test } from 'vitest'
import { getLanguageCodeBySystemLocale, isRTL, languageCodes } from './languages'

test.each([
  ['en-GB', 'en'],
  ['pt-BR', 'pt'],
  ['iw-IL', 'he'],
  ['in-ID', 'id'],
  ['zh-CN', 'zh_CN'],
  ['zh-Hans-CN', 'zh_CN'],
  ['zh-TW', 'zh_TW'],
  ['zh-HK', 'zh_TW'],
  ['zh', 'zh_TW'],
  ['ms-MY', 'en'],
  ['not a locale', 'en'],
])('a device that speaks %s shows %s', (locale, code) => {
  expect(getLanguageCodeBySystemLocale(locale)).toBe(code)
})

test('three languages run from right to left', () => {
  expect(languageCodes.filter(isRTL)).toEqual(['ar', 'fa', 'he'])
  expect(isRTL('ar_EG')).toBe(false)
})
