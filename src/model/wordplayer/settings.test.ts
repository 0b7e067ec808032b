import { expect, test } from 'vitest'
import { generateDataSourceKey, PlayPositions } from '#/model/reading/PlayPositions'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { FakePreferences } from '#/platform/Preferences'
import { listWordSounds } from './listWordSounds'
import { PlaybackSettingsProvider } from './PlaybackSettingsProvider'

const usual = { speedMultiplier: '1', loopCount: '1', interval: '0', timeClose: 5, showPhonetic: true }

test.each([
  [undefined, usual],
  ['{"showPhonetic":false,"timeClose":1,"later":1}', { ...usual, showPhonetic: false, timeClose: 1 }],
  ['{"speedMultiplier":"3","interval":"5"}', { ...usual, speedMultiplier: '0.6', interval: '5' }],
  ['{"interval":"5","showPhonetic":"no"}', usual],
  ['{"interval":', usual],
])('reads the settings %s', (stored, settings) => {
  const preferences = new FakePreferences({
    ...(stored && { WordPlayerSettings: stored }),
    DataSourcePlayPositions: '{"a":7,"b":"no"}',
  })
  const provider = new PlaybackSettingsProvider(preferences)
  expect(provider.state).toMatchObject(settings)
  const positions = new PlayPositions(preferences)
  expect([positions.get('a', 10), positions.get('a', 5), positions.get('a', 0), positions.get('b', 10)]).toEqual([
    7, 4, 0, 0,
  ])
  provider.change({ speedMultiplier: '1.5' })
  expect(new PlaybackSettingsProvider(preferences).state).toEqual(provider.state)
})

test('a list is known again by its words in their order', () => {
  expect(generateDataSourceKey(['abc'])).toBe('custom_756227931')
  expect(generateDataSourceKey(['a', 'b'])).not.toBe(generateDataSourceKey(['b', 'a']))
})

test('reads the word, its letters, its meaning and a translated example, each in its language', () => {
  const settings = new PlaybackSettingsProvider(new FakePreferences()).state
  const entry = new DictionaryEntry('go', {
    phonetic: ['ɡəʊ'],
    definition: 'v. move',
    translation: 'v. 去',
    dbLanguage: 'zh_CN',
    exampleSentences: [{ i: null, s: 'We went home.', t: '我们回家了。', q: null }],
  })
  const list = (...parameters: Parameters<typeof listWordSounds>) =>
    listWordSounds(...parameters).map(({ source: { content, language }, item }) => [content, language, item.artist])
  expect(list('go', entry, settings)).toEqual([
    ['go', undefined, '/ɡəʊ/'],
    ['<spell split-time="300">go</spell>', undefined, '/ɡəʊ/'],
    ['去', 'zh-CN', '去'],
    ['We went home.', undefined, '我们回家了。'],
    ['我们回家了。', 'zh-CN', '我们回家了。'],
  ])
  // Its form is read as it stands in the list, and without a translation the meaning is English.
  const form = entry.with({ translation: null, exampleSentences: [] })
  expect(list('went', form, { ...settings, spellWordEnable: false })).toEqual([
    ['went', undefined, undefined],
    ['move', 'en-US', 'move'],
  ])
})
