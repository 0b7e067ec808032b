import { expect, test } from 'vitest'
import { sortIntroLanguages } from './introLanguages'

test.each([
  ['ja', ['ja', 'ko', 'es', 'zh_CN', 'ru']],
  ['en', ['ja', 'ko', 'es', 'zh_CN', 'ru']],
  ['ru', ['ru', 'ja', 'ko', 'es', 'zh_CN']],
])('offers the languages to a phone in %s as %j', (current, expected) => {
  expect(sortIntroLanguages(['zh_CN', 'es', 'ja', 'ko', 'ru'], current)).toEqual(expected)
})
