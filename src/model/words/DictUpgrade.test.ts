import { zipSync } from 'fflate'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { refusal, success } from '#/base/Outcome'
import type { Databases } from '#/data/databases/Databases'
import { search, tense, translation, words } from '#/data/databases/dictionary/tables'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { makeDatabase, openTestDatabases } from '#/data/databases/testing'
import type { DownloadFailure, DownloadOptions } from '#/data/downloads/FileDownloadManager'
import type { Road } from '#/data/downloads/PartialDownloads'
import type { FakeFiles } from '#/platform/Files'
import { DictionaryEntry } from './DictionaryEntry'
import { DictUpgrade, type UpgradeResult } from './DictUpgrade'
import { ExtraWords } from './ExtraWords'
import { WordRepository } from './WordRepository'

const tables = {
  search: (word: string) =>
    `INSERT INTO search (dictId, name, description, frq) VALUES ('id-${word}', '${word}', 'n. ${word}', 9);`,
  word: (word: string) => `INSERT INTO words (dictId, word) VALUES ('id-${word}', '${word}');`,
  language: (word: string) => `INSERT INTO translation (dictId, description) VALUES ('id-${word}', '${word}的');`,
}
const makeTables = {
  search: search.createTable + tense.createTable,
  word: words.createTable,
  language: translation.createTable,
}
type Kind = keyof typeof tables
const kinds: Kind[] = ['search', 'word', 'language']
const makeFile = (kind: Kind, words: string[]) => makeDatabase(makeTables[kind] + words.map(tables[kind]).join(''))

const starters: Record<string, Blob> = {}
const fullArchives = new Map<string, Blob>()

beforeAll(async () => {
  starters['dict_search.db'] = await makeFile('search', ['apple'])
  starters['dict_word.db'] = await makeFile('word', ['apple'])
  starters['dict_language_zh_CN.db'] = await makeFile('language', ['apple'])
  for (const kind of kinds) {
    const file = await makeFile(kind, ['apple', 'pear', 'quince'])
    fullArchives.set(kind, new Blob([zipSync({ 'a.db': new Uint8Array(await file.arrayBuffer()) })]))
  }
})

let databases: LocalDatabases
let files: FakeFiles
let server: Map<string, Blob>
let fetched: string[]
let dictionary: { dbLanguage: string }
let version: number
let extraWords: ExtraWords
let upgrader: DictUpgrade
let changes: number
/** Why the server has no archive. */
let failure: DownloadFailure
let state: Databases['state']
/** What the server answers to the question for a size. */
let askForSize: Road['open']

beforeEach(async () => {
  ;({ databases, files } = await openTestDatabases({ starters }))
  await databases.initDB('zh_CN')
  server = new Map(fullArchives)
  fetched = []
  changes = 0
  version = 7
  failure = 'refused'
  state = { status: 'ready' }
  askForSize = async () => success(new Response(null, { headers: { 'content-length': '100' } }))
  dictionary = { dbLanguage: 'zh_CN' }
  const downloadFile = async (url: string, { onProgress }: DownloadOptions = {}) => {
    const path = `documents/dictionary/${url}.zip`
    const archive = server.get(url)
    if (await files.info(path)) return success(path)
    fetched.push(url)
    onProgress?.(0.5)
    if (archive) await files.write(path, archive)
    return archive ? success(path) : refusal(failure)
  }
  extraWords = new ExtraWords(databases, files)
  upgrader = new DictUpgrade({
    databases: { state },
    tables: databases,
    dictionary: {
      get dbLanguage() {
        return dictionary.dbLanguage
      },
      setDbLanguage: async (dbLanguage) => {
        dictionary = { dbLanguage }
      },
      getDictFileVersionInfo: (kind, language) =>
        language === 'es' ? null : { url: 'standard', fullUrl: kind, version },
    },
    extraWords,
    downloads: { downloadFile, remove: (path) => files.remove(path) },
    http: { open: (...question) => askForSize(...question) },
    changed: () => {
      changes++
    },
  })
})

const repository = () => new WordRepository(databases, dictionary, { request: async () => success(undefined) })
const look = async (word: string) => {
  const [found] = await repository().getWords([word])
  const entry = await repository().getWordInfo(word)
  return { isFound: found !== undefined, definition: entry.definition, translation: entry.translation }
}
const versions = async () => {
  const { dictSearchDB, dictWordDB, dictLanguageDB } = databases
  return Promise.all([dictSearchDB.getVersion(), dictWordDB.getVersion(), dictLanguageDB.getVersion('zh_CN')])
}

const lookUpOnline = (word: string, more: object) =>
  extraWords.add(DictionaryEntry.fromJson({ dictId: `id-${word}`, word, status: 'extra', frq: 5, ...more }), 'zh_CN')

test('brings all files together, each once, and leaves nothing behind', async () => {
  const progress: number[] = []
  expect(await upgrader.upgrade({ onProgress: (received, total) => progress.push(received / total) })).toBe('done')
  expect(await look('quince')).toEqual({ isFound: true, definition: 'n. quince', translation: 'quince的' })
  expect([await versions(), await upgrader.isDownloadedFull()]).toEqual([[7, 7, 7], true])
  expect(progress).toEqual([Number.NaN, 0.5 / 3, 1 / 3, 1.5 / 3, 2 / 3, 2.5 / 3, 1])
  expect(files.files.size).toBe(0)

  expect(await upgrader.upgrade()).toBe('unchanged')
  expect(changes).toBe(1)
  version = 8
  expect(await upgrader.upgrade()).toBe('done')
  expect(fetched).toHaveLength(6)
})

test.each([
  ['word', () => databases.dictWordDB],
  ['search', () => databases.dictSearchDB],
])('a file that was found damaged (%s) is fetched again', async (kind, file) => {
  expect(await upgrader.isFullWanted()).toBe(false)
  await upgrader.upgrade()
  await file().clearDB() // so that the words that come with the app take its place
  expect([await upgrader.isFullWanted(), await upgrader.isDownloadedFull()]).toEqual([true, false])
  expect(await upgrader.upgrade()).toBe('done')
  expect(fetched.slice(3)).toEqual([kind])
})

test.each(kinds)(
  'a broken archive (%s) changes nothing that it should have replaced, and is fetched anew',
  async (kind) => {
    await lookUpOnline('yuzu', { definition: 'n. yuzu', translation: '柚子' })
    server.set(kind, new Blob(['<html>']))
    expect(await upgrader.upgrade()).toBe('failed')
    expect(await look('apple')).toEqual({ isFound: true, definition: 'n. apple', translation: 'apple的' })
    expect(await look('yuzu')).toEqual({ isFound: true, definition: 'n. yuzu', translation: '柚子' })
    // Whatever the search finds can be opened.
    expect((await look('pear')).isFound).toBe(false)
    expect([(await versions())[kinds.indexOf(kind)], await upgrader.isDownloadedFull()]).toEqual([
      { search: 4, word: 1, language: 0 }[kind],
      false,
    ])

    server = new Map(fullArchives)
    expect(await upgrader.upgrade()).toBe('done')
    expect([await versions(), fetched.toSorted()]).toEqual([[7, 7, 7], [...kinds, kind].toSorted()])
  },
)

test('replaces nothing before everything is there', async () => {
  server.delete('search')
  expect(await upgrader.upgrade()).toBe('failed')
  expect(await versions()).toEqual([4, 1, 0])
})

test.each<[DownloadFailure, UpgradeResult, number]>([
  ['unreached', 'unreached', 1],
  ['stopped', 'stopped', 1],
  ['full', 'full', 0],
])('tells why it ended (%s), and frees what it took on a full phone', async (reason, result, leftovers) => {
  failure = reason
  server.delete('language')
  expect([await upgrader.upgrade(), files.files.size]).toEqual([result, leftovers])
})

test('begins no download when nobody answers, nor once it is called off', async () => {
  askForSize = async () => refusal({ code: -2, failureKind: 'connectionTimeout' })
  expect(await upgrader.switchLanguageDict('ja')).toBe('unreached')
  expect(await upgrader.switchLanguageDict('ja', { signal: AbortSignal.abort() })).toBe('stopped')
  askForSize = async () => refusal({ code: -2, httpStatusCode: 405 }) // it only doesn't tell sizes
  expect([await upgrader.switchLanguageDict('ja'), fetched]).toEqual(['done', ['language']])
})

test('tells of another tab that has taken the words over', async () => {
  vi.spyOn(databases.dictWordDB, 'getIsFull').mockRejectedValue(new Error('open in another tab'))
  Object.assign(state, { status: 'inUse' })
  expect(await upgrader.upgrade()).toBe('inUse')
})

test('words of their own come through every upgrade, and gaps of the new files are filled from them', async () => {
  const phrases = [{ s: 'yuzu juice', t: '柚子汁' }]
  await lookUpOnline('yuzu', { definition: 'n. yuzu', translation: '柚子', phrases })
  await lookUpOnline('pear', { dictId: 'other', definition: 'old', translation: 'old', syllable: 'pear' })
  for (version of [7, 8]) {
    await upgrader.upgrade()
    const yuzu = await repository().getWordInfo('yuzu')
    expect(yuzu).toMatchObject({ definition: 'n. yuzu', translation: '柚子', phrases, status: 'extra' })
    const frequencies = await databases.dictSearchDB.wordTable.getWordFrequencies(['yuzu', 'pear'])
    expect(Object.fromEntries(frequencies)).toEqual({ yuzu: 5, pear: 9 })
    const pear = await repository().getWordInfo('pear')
    expect(pear).toMatchObject({ dictId: 'id-pear', definition: 'n. pear', translation: 'pear的', syllable: 'pear' })
  }
})

test('words of their own are put back when the app ended in the middle', async () => {
  await lookUpOnline('yuzu', { definition: 'n. yuzu', translation: '柚子' })
  void new ExtraWords(databases, files).keep('zh_CN', async () => {
    await databases.dictWordDB.clearDB()
    await databases.dictSearchDB.clearDB()
    await new Promise(() => {})
  })
  await expect.poll(async () => (await look('yuzu')).isFound).toBe(false)
  const insert = vi.spyOn(databases.dictWordDB.dictTable, 'insertData').mockRejectedValueOnce(new Error('disk full'))
  await new ExtraWords(databases, files).restore()
  insert.mockRestore()
  server.clear() // nor does it take a connection
  await upgrader.upgrade()
  expect(await look('yuzu')).toEqual({ isFound: true, definition: 'n. yuzu', translation: '柚子' })
})

test('a word that is looked up while a file is being replaced stays', async () => {
  let lookUp: Promise<void> | undefined
  await extraWords.keep('zh_CN', async () => {
    lookUp = lookUpOnline('yuzu', { definition: 'n. yuzu', translation: '柚子' })
    for (const file of ['dictWordDB', 'dictSearchDB', 'dictLanguageDB'] as const) await databases[file].clearDB()
  })
  await lookUp
  expect(await look('yuzu')).toEqual({ isFound: true, definition: 'n. yuzu', translation: '柚子' })
})

test.each(['[{', '{}'])('an unreadable copy of these words stops no upgrade: %s', async (text) => {
  await files.write('documents/extraDictionaryEntries.json', text)
  expect(await upgrader.upgrade()).toBe('done')
})

test('changes the language only when its words are there', async () => {
  server.delete('language')
  expect(await upgrader.switchLanguageDict('ja')).toBe('failed')
  server.set('language', new Blob(['<html>']))
  expect(await upgrader.switchLanguageDict('ja')).toBe('failed')
  expect(await upgrader.switchLanguageDict('es')).toBe('unchanged')
  expect(dictionary.dbLanguage).toBe('zh_CN')

  server = new Map(fullArchives)
  const running = upgrader.switchLanguageDict('ja')
  expect(await upgrader.upgrade()).toBe('busy')
  expect([await running, dictionary.dbLanguage, changes]).toEqual(['done', 'ja', 1])
  expect(await look('apple')).toMatchObject({ translation: 'apple的' })

  fetched = []
  expect(await upgrader.switchLanguageDict('ja')).toBe('unchanged')
  failure = 'unreached'
  server.clear()
  version = 8
  expect([await upgrader.switchLanguageDict('zh_CN'), dictionary.dbLanguage]).toEqual(['done', 'zh_CN'])
  expect([await upgrader.switchLanguageDict('ko'), dictionary.dbLanguage]).toEqual(['unreached', 'zh_CN'])
  version = 7
  fetched = []
  expect([await upgrader.switchLanguageDict('en'), dictionary.dbLanguage]).toEqual(['done', 'en_US'])
  expect([await upgrader.switchLanguageDict('ja'), dictionary.dbLanguage]).toEqual(['done', 'ja'])
  expect(fetched).toEqual([])
})

test('a new learner takes the words that are on the phone', async () => {
  dictionary.dbLanguage = 'en_US'
  expect(await upgrader.switchLanguageDict('zh_CN', { takesPresent: true })).toBe('done')
  expect([dictionary.dbLanguage, fetched]).toEqual(['zh_CN', []])
})
