import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { TipsProvider } from './TipsProvider'

test('a tip stays until all that it tells of was done', () => {
  const preferences = new FakePreferences()
  const tips = new TipsProvider(preferences)
  tips.markDone('articlePage', 'long_press_word')
  expect(tips.shouldShowTips('articlePage')).toBe(true)
  tips.markDone('articlePage', 'double_tap_sentence')
  expect(new TipsProvider(preferences).shouldShowTips('articlePage')).toBe(false)
  expect(tips.shouldShowTips('playerExamplePage')).toBe(true)
  expect(preferences.keys()).toEqual(['tips_articlePage_long_press_word', 'tips_articlePage_double_tap_sentence'])
})
