import { beforeEach, expect, test } from 'vitest'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import { DictionaryEntry } from './DictionaryEntry'
import { WordRepository } from './WordRepository'

let databases: LocalDatabases
let dictionary: { dbLanguage: string }
let repository: WordRepository

const go = DictionaryEntry.fromJson({
  dictId: 'id-go',
  word: 'go',
  phonetic: ['ɡəʊ', 'ɡoʊ'],
  tags: ['Top 1000'],
  syllable: 'go',
  status: 'extra',
  updateTime: 5,
  relatedWords: { s: [{ w: 'move', t: '' }] },
  phrases: [
    { s: 'go on', t: '继续', q: 'often' },
    { s: 'go out', t: '出去' },
  ],
  exampleSentences: [{ i: 'sound', s: 'Let it go.', t: '算了吧。' }],
  definition: 'v. to move',
  translation: 'v. 去,走',
  translateUpdateTime: 7,
  frq: 90,
})

/** As an answer of the server is kept. */
async function save(entry: DictionaryEntry, language = 'zh_CN') {
  const { dictSearchDB, dictWordDB, dictLanguageDB } = databases
  await dictSearchDB.wordTable.insertData(entry.toWord())
  await dictWordDB.dictTable.insertData(entry.toDBJson())
  await dictLanguageDB.translationTable.insertData(entry.toTranslationEntry(), language)
}

beforeEach(async () => {
  ;({ databases } = await openTestDatabases())
  dictionary = { dbLanguage: 'zh_CN' }
  repository = new WordRepository(databases, dictionary)
  await save(go)
  await databases.dictSearchDB.use((database) =>
    database.execute(`INSERT INTO tense (word, tenseWord, tenseType) VALUES
      ('go', 'went', 'p'), ('go', 'gone', 'd'), ('go', 'going', 'i'), ('bare', 'bared', 'p')`),
  )
})

test('an entry comes back as it was kept, with its forms', async () => {
  const entry = await repository.getWordInfo('Go')
  expect(entry).toEqual(
    go.with({
      dbLanguage: 'zh_CN',
      frq: 0, // only the index of the words has it
      tenseWords: expect.objectContaining({ length: 3 }),
      highlightWords: ['go', 'went', 'gone', 'going'],
    }),
  )
  expect(entry.getDefinition()).toBe('v. 去，走')
  expect(entry.isTranslating()).toBe(false)
})

test('an inflected form leads to its base word, and lists learn of it under the form', async () => {
  expect((await repository.getWordInfo('went')).word).toBe('go')
  expect(repository.wordDetailsUpdates.value).toEqual({
    word: 'went',
    dictLanguage: 'zh_CN',
    wordInfo: { dictId: 'id-go', name: 'went', description: 'v. 去，走', frq: 0 },
  })
})

test('"US" and "us" are two words, and a form that is a word of its own goes with its base word', async () => {
  for (const word of ['us', 'US', 'gone']) await save(DictionaryEntry.fromJson({ dictId: word, word }))
  const found = await Promise.all(['US', 'us', 'Us', 'gone'].map((word) => repository.getWordInfo(word)))
  expect(found.map(({ word }) => word)).toEqual(['US', 'us', 'us', 'gone'])
  expect(found[3]?.highlightWords).toEqual(['gone', 'go'])
})

test('what has no entry here is left to be asked for elsewhere', async () => {
  await save(DictionaryEntry.fromJson({ dictId: 'id-bare', word: 'bare' }))
  await databases.dictSearchDB.wordTable.insertData({ dictId: 'id-bared', name: 'bared', description: 'of its own' })
  for (const word of ['unknown', 'bared']) expect(await repository.getWordInfo(word)).toEqual(new DictionaryEntry(word))
  expect(repository.wordDetailsUpdates.value).toBeUndefined()
})

test('explains in English where there is no translation', async () => {
  dictionary.dbLanguage = 'en_US'
  const english = await repository.getWordInfo('go')
  expect([english.getDefinition(), english.phrases[0]?.t, english.isTranslating()]).toEqual(['v. to move', null, false])

  dictionary.dbLanguage = 'ja'
  await databases.dictLanguageDB.translationTable.insertData({ dictId: 'id-go', description: ' ' }, 'ja')
  const untranslated = await repository.getWordInfo('go')
  expect([untranslated.getDefinition(), untranslated.isTranslating('definition')]).toEqual(['v. to move', true])
})

test('a sentence never gets the translation of another one', async () => {
  const phrases = [{ s: 'go on' }, { s: 'go home' }]
  await databases.dictWordDB.dictTable.insertData({ dictId: 'id-go', word: 'go', phrases, exampleSentences: phrases })
  const entry = await repository.getWordInfo('go')
  expect(entry.phrases.map(({ t }) => t)).toEqual(['继续', null])
  expect(entry.exampleSentences.map(({ t }) => t)).toEqual([null, null])
})

test.each([
  ['GO', 'zh_CN', ['go']],
  ['o’c', 'zh_CN', ["o'clock"]],
  ['able-b', 'zh_CN', ['able-bodied']],
  ['100%', 'zh_CN', ['able-bodied']],
  ['%', 'zh_CN', ['able-bodied']],
  ['走', 'zh_CN', ['go']],
  ['走', 'en_US', []],
])('a search for "%s" in %s finds %j', async (text, language, expected) => {
  await save(DictionaryEntry.fromJson({ dictId: '1', word: "o'clock", translation: '……点钟' }))
  await save(DictionaryEntry.fromJson({ dictId: '2', word: 'able-bodied', translation: '100%健康的' }))
  dictionary.dbLanguage = language
  expect((await repository.searchWords(text)).map(({ name }) => name)).toEqual(expected)
})
