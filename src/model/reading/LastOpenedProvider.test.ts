import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { LastOpenedProvider } from './LastOpenedProvider'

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
  expect(preferences.getJson('LastOpenedArticles')).toEqual({ album: 'a1' })
})

test('the latest positions are kept, and those of long ago make room', () => {
  const opened = new LastOpenedProvider(new FakePreferences())
  for (let list = 1; list <= 400; list++) {
    opened.savePosition(`list ${list}`, list)
    opened.savePosition('daily', list)
  }
  expect(['list 1', 'list 350', 'daily'].map((key) => opened.getPosition(key))).toEqual([0, 350, 400])
})
