import { beforeEach, expect, test } from 'vitest'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import { FakeFiles } from '#/platform/Files'
import { DictionaryEntry } from './DictionaryEntry'
import { ExtraWords } from './ExtraWords'
import { OnlineWords } from './OnlineWords'
import { WordRepository } from './WordRepository'

let databases: LocalDatabases
let dictionary: { dbLanguage: string }
let http: FakeHttp
let answers: Record<string, ResultData>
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

const save = (entry: DictionaryEntry) => new ExtraWords(databases, new FakeFiles()).add(entry, 'zh_CN')

beforeEach(async () => {
  ;({ databases } = await openTestDatabases())
  dictionary = { dbLanguage: 'zh_CN' }
  answers = {}
  http = new FakeHttp((path) => answers[path] ?? { code: 200 })
  const online = new OnlineWords(http, new ExtraWords(databases, new FakeFiles()))
  repository = new WordRepository(databases, dictionary, online)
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
  for (const word of ['us', 'US', 'gone', "it's"]) await save(DictionaryEntry.fromJson({ dictId: word, word }))
  const words = ['US', 'us', 'Us', 'gone', "it's", "going's"]
  const found = await Promise.all(words.map((word) => repository.getWordInfo(word)))
  expect(found.map(({ word }) => word)).toEqual(['US', 'us', 'us', 'gone', "it's", 'go'])
  expect(found[3]?.highlightWords).toEqual(['gone', 'go'])
  expect([...(await repository.findHeadwords(['went', 'gone', "it's", "going's", 'Zoë']))]).toEqual([
    ['went', 'go'],
    ['gone', 'gone'],
    ["it's", "it's"],
    ["going's", 'go'],
  ])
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

test('asks the server for what the phone lacks, and keeps the answer with the frequency that was known', async () => {
  const path = '/v2/word/result?word=ice%20cream&lang=zh-CN'
  const iceCream = { dictId: 'id-ice', word: 'ice cream', definition: 'n. a frozen food', translation: 'n. 冰淇淋' }
  answers[path] = { code: 200, result: iceCream }
  await databases.dictSearchDB.wordTable.insertData({ dictId: 'id-ice', name: 'ice cream', description: '', frq: 70 })
  expect((await repository.getWordInfo('ice cream', { isRequest: false })).dictId).toBe('')
  expect(http.paths).toEqual([])
  for (let count = 1; count <= 2; count++)
    expect((await repository.getWordInfo('ice cream')).getDefinition()).toBe('n. 冰淇淋')
  expect(http.paths).toEqual([path])
  expect(repository.wordDetailsUpdates.value).toMatchObject({ word: 'ice cream', wordInfo: { dictId: 'id-ice' } })
  expect(await databases.dictSearchDB.wordTable.getWordFrequencies(['ice cream'])).toEqual(new Map([['ice cream', 70]]))

  expect(await repository.requestWordInfo('ice cream', { updateTime: 7 })).toEqual({ ok: true, value: undefined })
  expect(http.paths[1]).toBe(`${path}&updateTime=7`)
})

test('a form that only the server explains leads to its word from then on', async () => {
  const path = '/v2/word/result?word=Gulls&lang=zh-CN'
  answers[path] = { code: 200, result: { dictId: 'id-gull', word: 'gull', translation: 'n. 海鸥' } }
  for (const word of ['Gulls', 'gulls']) expect((await repository.getWordInfo(word)).word).toBe('gull')
  expect(http.paths).toEqual([path])
  expect(await repository.findHeadwords(['gulls'])).toEqual(new Map([['gulls', 'gull']]))
})

test.each<[string, ResultData]>([
  ['nobody knows', { code: 200 }],
  ['comes without an id', { code: 200, result: { dictId: '', word: 'blorft' } }],
  ['comes damaged', { code: 200, result: { dictId: 'id', word: 'blorft', phrases: 'none' } }],
  ['can not be asked for', { code: -1, failureKind: 'offlineBeforeRequest' }],
])('a word that %s has an empty entry, and leaves no trace', async (_, answer) => {
  answers['/v2/word/result?word=blorft&lang=zh-CN'] = answer
  expect(await repository.getWordInfo('blorft')).toEqual(new DictionaryEntry('blorft'))
  expect(await repository.getWord('blorft')).toBeUndefined()
  expect(repository.wordDetailsUpdates.value).toBeUndefined()
})

test('an answer is shown also when there is no room to keep it', async () => {
  answers['/v2/word/result?word=zorb&lang=zh-CN'] = {
    code: 200,
    result: { dictId: 'z', word: 'zorb', translation: '球' },
  }
  databases.dictWordDB.dictTable.insertData = () => Promise.reject(new Error('disk full'))
  expect((await repository.getWordInfo('zorb')).getDefinition()).toBe('球')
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
