import { describe, expect, test } from 'vitest'
import { DictionaryEntry } from './DictionaryEntry'

const explained = (dbLanguage: string, definition: string) => new DictionaryEntry('word', { dbLanguage, definition })
const sentences = (count: number, t: string | null = null) =>
  Array.from({ length: count }, (_, index) => ({ i: null, s: `Sentence ${index}`, q: null, t }))

describe('a definition', () => {
  test.each([
    ['zh_CN', 'n. 苹果;`苹果树`\nadj. & adv. 快的；', ['n.|苹果；苹果树', 'adj.&adv.|快的']],
    ['zh_TW', 'n. A\nB v. C', ['n.|A；B', 'v.|C']],
    ['ja', 'n. A\nB', ['n.|A;B']],
    ['zh_CN', '苹果；苹果树\n水果', ['|苹果', '|苹果树', '|水果']],
    ['zh_CN', '反响\nn. 余波；后遗症', ['|反响', 'n.|余波；后遗症']],
    ['zh_CN', ' \n', []],
  ])('in %s is divided by parts of speech: %j', (language, definition, expected) => {
    const list = explained(language, definition).getParsedDefinitionList()
    expect(list.map(({ partOfSpeech, meaning }) => `${partOfSpeech}|${meaning}`)).toEqual(expected)
  })

  test.each([
    ['zh_CN', 'n. 苹果；苹果树\nadj. & adv. 快的；', '苹果；苹果树；快的'],
    ['en_US', 'n. a round fruit\nv. to pick', 'a round fruit; to pick'],
    ['zh_CN', 'n. 挑战；难题\nv. 挑战；质疑', '挑战；难题；质疑'],
    ['en_US', '', ''],
  ])('in %s is read aloud without them, each meaning once', (language, definition, expected) => {
    expect(explained(language, definition).getFilterDefinitionMeaning()).toBe(expected)
  })
})

test.each([
  [0, 3, 3],
  [4, 4, 8],
  [4, 5, 7],
])('of %i native and %i other sentences a card shows %i, the native ones first', (native, other, shown) => {
  const entry = new DictionaryEntry('word', {
    nativeExampleSentences: sentences(native, 'native'),
    exampleSentences: sentences(other),
  })
  const examples = entry.getGlossaryExamples()
  expect(examples.map(({ t }) => t)).toEqual([...Array(native).fill('native'), ...Array(shown - native).fill(null)])
  expect([entry.hasExamples(), new DictionaryEntry('word').hasExamples()]).toEqual([true, false])
})

test('knows which sections still lack translations', () => {
  const entry = new DictionaryEntry('word', {
    dbLanguage: 'zh_CN',
    translation: '词',
    associates: sentences(1),
    phrases: sentences(2, '译'),
  })
  const tabs = [undefined, 'definition', 'relatedWords', 'phrases', 'exampleSentences'] as const
  expect(tabs.map((tab) => entry.isTranslating(tab))).toEqual([true, false, true, false, false])
  expect(entry.with({ dbLanguage: 'en_US' }).isTranslating()).toBe(false)
  expect(new DictionaryEntry('unknown').isTranslating()).toBe(false)
})

test('names the verb forms by their kinds', () => {
  const forms = { leans: 's', leaned: 'p', leant: 'p', leaning: 'i' }
  const tenseWords = Object.entries(forms).map(([tenseWord, tenseType]) => ({ tenseWord, tenseType }))
  expect(new DictionaryEntry('lean', { tenseWords }).getTenseWords()).toEqual([
    ['p', ['leaned', 'leant']],
    ['i', ['leaning']],
  ])
})

test.each([
  { word: 'apple' },
  { dictId: 1, word: 'apple' },
  { dictId: '1', word: 'apple', frq: '5' },
  { dictId: '1', word: 'apple', phrases: ['an apple'] },
  { dictId: '1', word: 'apple', relatedWords: { s: [{ w: 'fruit' }] } },
])('refuses the damaged answer %j', (json) => {
  expect(() => DictionaryEntry.fromJson(json)).toThrow('Invalid')
})
