import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { TabOrderProvider } from './TabOrderProvider'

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
