import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { LastOpenedProvider } from './LastOpenedProvider'
import { TabOrderProvider } from './TabOrderProvider'
import { TipsProvider } from './TipsProvider'

test.each([
  [
    ['mine', 'study', 'glossary'],
    ['study', 'glossary', 'mine'],
  ],
  [
    ['glossary', 'study'],
    ['glossary', 'study', 'mine'],
  ],
])('the tabs %j are kept as %j', (given, kept) => {
  const preferences = new FakePreferences()
  const features = { state: { defaultTabOrder: ['dictionary', 'mine'] } }
  const tabs = new TabOrderProvider(preferences, features)
  expect(tabs.state.tabOrder).toEqual(['dictionary', 'mine'])
  tabs.updateTabOrder(given)
  expect(new TabOrderProvider(preferences, features).state.tabOrder).toEqual(kept)
})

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

test('a position is kept beside the others, also beside a damaged one', () => {
  const preferences = new FakePreferences({
    LastOpenedItems: '{"old":{"position":3,"articleCount":9},"damaged":7}',
    LastOpenedArticles: 'no JSON',
  })
  const opened = new LastOpenedProvider(preferences)
  opened.savePosition('new', 12)
  opened.savePosition('old', -1)
  opened.saveLastArticleId('album', 'a1')
  expect(['old', 'new', 'damaged', 'unknown'].map((key) => opened.getPosition(key))).toEqual([3, 12, 0, 0])
  expect(opened.getLastArticleId('album')).toBe('a1')
})
