/*
 * Checks LocalDatabases and its parts without the page or its worker: which file is put in place,
 * which version is recorded, and what happens to damaged files. The tests build small databases in
 * memory and give them either as starters, which come with the app, or as downloads, which are
 * written to the fake files and installed with `upgradeDB`. To damage a database they close it
 * first, so that the next question has to open the file again. What then counts is the answer to
 * that question, together with the versions in the preferences.
 */
import { zipSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import * as tables from './dictionary/tables'
import { makeDatabase, openTestDatabases } from './testing'

/**
 * Serves as the key of the starter, the name inside the archive and part of the keys in the
 * preferences, so it has to be the same in all of them.
 */
const search = 'dict_search.db'
/**
 * Each word gets an id made from it, "id-apple" for "apple", so a test can tell a row of such a
 * file from one it has inserted itself.
 */
const searchFile = (...words: string[]) =>
  makeDatabase(
    tables.search.createTable +
      tables.tense.createTable +
      words.map((word) => `INSERT INTO search (dictId, name, frq) VALUES ('id-${word}', '${word}', 1);`).join(''),
  )
/**
 * The same word in each such file, so that the description shows which file answered. The table
 * has no `updateTime` column, which a test below relies on.
 */
const translationFile = (description: string) =>
  makeDatabase(
    `CREATE TABLE translation (id INTEGER PRIMARY KEY, dictId TEXT UNIQUE, description TEXT, associates TEXT, phrases TEXT, exampleSentences TEXT, nativeExampleSentences TEXT);
     INSERT INTO translation (dictId, description) VALUES ('id-apple', '${description}');`,
  )
/**
 * The second entry is one that some archives carry along. The installer has to pick the database
 * and leave this one alone.
 */
const zip = async (name: string, file: Blob) =>
  new Blob([zipSync({ [name]: new Uint8Array(await file.arrayBuffer()), '__MACOSX/x': new Uint8Array(9) })])

test('begins with the files that come with the app, and empty where none does', async () => {
  const { databases, preferences } = await openTestDatabases({ starters: { [search]: await searchFile('apple') } })
  await databases.initDB('ja')
  // The file has the word in small letters: the search doesn't mind the case.
  expect(await databases.dictSearchDB.wordTable.searchWord('Apple')).toMatchObject({ dictId: 'id-apple' })
  expect(await databases.dictWordDB.dictTable.getTotalCount()).toBe(0)
  expect(await databases.dictLanguageDB.translationTable.getTotalCount('ja')).toBe(0)
  // Version 4 belongs to the file that came with the app. The databases that had to begin empty
  // are recorded as 0, so that any download counts as newer.
  expect(Object.fromEntries(preferences.values)).toEqual({
    'dbVersion_dict_search.db': '4',
    'dbVersion_dict_word.db': '0',
    'dbVersion_dict_language_ja.db': '0',
  })
})

test('installs a download and records its version', async () => {
  const { databases, files } = await openTestDatabases({ starters: { [search]: await searchFile('apple') } })
  const { dictSearchDB, dictWordDB } = databases
  await files.write('search.zip', await zip(search, await searchFile('apple', 'pear')))
  // A bare database, not an archive. Both kinds can be installed.
  await files.write('words.db', await makeDatabase(tables.words.createTable))

  // Opens the first file, so the upgrade has to replace one that is in use. The count below must
  // come from the new file.
  expect(await dictSearchDB.wordTable.getTotalCount()).toBe(1)
  expect(await dictSearchDB.isUpgrade(5)).toBe(true)
  await dictSearchDB.upgradeDB(5, 'search.zip')
  expect(await dictSearchDB.wordTable.getTotalCount()).toBe(2)
  expect(await dictSearchDB.isUpgrade(5)).toBe(false)

  await dictWordDB.upgradeDB(2, 'words.db', true)
  await dictWordDB.upgradeDB(3, 'words.db') // an ordinary upgrade says nothing of the edition
  expect([await dictWordDB.getVersion(), await dictWordDB.getIsFull()]).toEqual([3, true])
})

// Each download gets past a different check: the first can't be unpacked, the second unpacks to a
// database that is cut off after 9000 bytes, and the third is sound but has the table of words
// instead of the one for the search.
test.each([
  ['no archive', async () => new Blob(['<html>'])],
  ['a damaged database', async () => zip(search, (await searchFile('pear')).slice(0, 9000))],
  ['another database', async () => zip(search, await makeDatabase(tables.words.createTable))],
])('keeps the file in use when the download is unusable: %s', async (_, download) => {
  const { databases, files } = await openTestDatabases({ starters: { [search]: await searchFile('apple') } })
  // Puts the app's own file with version 4 in place, so that there is something to keep.
  await databases.dictSearchDB.initDB()
  await files.write('search.zip', await download())
  await expect(databases.dictSearchDB.upgradeDB(5, 'search.zip')).rejects.toThrow(
    'Database validation failed for downloaded dict_search.db: ',
  )
  expect(await databases.dictSearchDB.getVersion()).toBe(4)
  expect(await databases.dictSearchDB.wordTable.searchWord('apple')).toBeDefined()
})

// The number is the position from which the file is spoiled. Damage near the beginning is met by
// the opening; further in, the opening succeeds and only a question runs into it.
test.each([
  ['its opening', 4096],
  ['a question', 32_768],
])('replaces a file whose damage shows at %s by the one that comes with the app, and answers', async (_, from) => {
  const { databases, files, lostOwnData, damage } = await openTestDatabases({
    starters: {
      'dict_word.db': await makeDatabase(`${tables.words.createTable} INSERT INTO words (word) VALUES ('old')`),
    },
  })
  const { dictWordDB } = databases
  // Enough rows to fill more than one page, so that there is something to spoil behind the
  // beginning of the file.
  const words = Array.from({ length: 500 }, (_, index) => `INSERT INTO words (word) VALUES ('word ${index}');`).join('')
  await files.write('words.db', await makeDatabase(tables.words.createTable + words))
  await dictWordDB.upgradeDB(7, 'words.db', true)
  await dictWordDB.closeDB()
  await damage('dict_word.db', from)

  // Two questions at once run into the same damage, and both must be answered from the replaced
  // file. "word 400" was only in the download, so it is gone; "old" comes from the app's file.
  const answers = await Promise.all([
    dictWordDB.dictTable.getDictionaryInfo('word 400'),
    dictWordDB.dictTable.getDictionaryInfo('old'),
  ])
  expect(answers).toMatchObject([undefined, { word: 'old' }])
  // Else the learner would wait for version 8, and never be offered the full edition again.
  expect([await dictWordDB.getVersion(), await dictWordDB.getIsFull()]).toEqual([1, false])
  // A dictionary can be fetched again, so the learner isn't told of a loss.
  expect(lostOwnData).not.toHaveBeenCalled()
})

test('tries again after a failed opening', async () => {
  const { databases, preferences } = await openTestDatabases({ starters: { [search]: await searchFile('apple') } })
  // Lets one write to the preferences fail, and with it the opening that wanted to record its
  // version.
  const full = vi.spyOn(preferences, 'set').mockRejectedValueOnce(new DOMException('', 'QuotaExceededError'))
  await expect(databases.dictSearchDB.wordTable.searchWord('apple')).rejects.toThrow()
  // The failed opening must not be remembered, or this second question would get the same error.
  expect(await databases.dictSearchDB.wordTable.searchWord('apple')).toBeDefined()
  full.mockRestore()
})

test("keeps the damaged file of the learner's own data, and says that they are gone", async () => {
  const { databases, databaseFiles, lostOwnData, damage } = await openTestDatabases()
  const { glossaryBookWordTable } = databases.userDB
  await glossaryBookWordTable.replaceWords('book', ['apple'])
  await databases.userDB.closeDB()
  await damage('userData.db')

  // The question is answered from a new, empty file instead of failing.
  expect(await glossaryBookWordTable.getWords('book')).toEqual([])
  expect(lostOwnData).toHaveBeenCalledOnce()
  // The damaged file is put aside under its old name with a time in milliseconds behind it.
  const copy = await databaseFiles.export(`userData.db.damaged-${Date.UTC(2027, 0, 1)}`)
  // More than an empty shell: what could still be rescued is in the copy.
  expect(copy.length).toBeGreaterThan(4096)
})

test('a language has the words of its download, and stays one to download when that is unusable', async () => {
  const { databases, files } = await openTestDatabases({
    starters: { 'dict_language_zh_CN.db': await translationFile('苹果') },
  })
  const { dictLanguageDB } = databases
  const { translationTable } = dictLanguageDB
  await files.write('good.db', await translationFile('りんご'))
  await files.write('bad.zip', 'nonsense')

  expect(await dictLanguageDB.isExistedDbFile('zh_CN')).toBe(true)
  // The words that come with the app are enough to use the language, but they aren't its full
  // edition.
  expect(await dictLanguageDB.isExistedDbFile('zh_CN', { needFull: true })).toBe(false)
  expect(await dictLanguageDB.isExistedDbFile('ja')).toBe(false)
  await expect(dictLanguageDB.upgradeDB('ja', 3, 'bad.zip', true)).rejects.toThrow('dict_language_ja.db')
  // The failed download has left no version behind, so the language is still offered for download.
  expect([await dictLanguageDB.getVersion('ja'), await dictLanguageDB.getIsFull('ja')]).toEqual([0, false])
  await dictLanguageDB.upgradeDB('ja', 3, 'good.db', true)
  expect([await dictLanguageDB.getVersion('ja'), await dictLanguageDB.getIsFull('ja')]).toEqual([3, true])
  expect(await dictLanguageDB.isExistedDbFile('ja', { needFull: true })).toBe(true)
  expect(await dictLanguageDB.getIsFull('en_US')).toBe(true) // the dictionary's own language

  // An answer from the server that was asked for before the change still goes where it belongs.
  await translationTable.insertData({ dictId: 'id-pear', description: '梨子', phrases: [{ t: 'x' }] }, 'zh_CN')
  expect(await translationTable.getTranslation('id-pear', 'ja')).toBeUndefined()
  expect(await translationTable.getTranslation('id-pear', 'zh_CN')).toMatchObject({ phrases: [{ t: 'x' }] })
  // The installed file has no column for `updateTime`, and still the answer has the field, as
  // null.
  expect(await translationTable.getTranslation('id-apple', 'ja')).toMatchObject({
    description: 'りんご',
    updateTime: null,
  })
})

// The last value is how many rows are expected in each of the two tables: the one saved book
// stays, or it goes.
test.each([
  ['what the backend keeps, too, stays', false, 1],
  ['nothing stays when everything is to go', true, 0],
])('after a reset, %s', async (_, isEverything, count) => {
  const { databases, tablesOf, databaseFiles, damage } = await openTestDatabases()
  const { userDB, syncedDB, waitingDB } = databases
  const { name } = UserGlossaryBook
  const texts = { userId: 'anna', name: 'Travel', glossaryBookId: 'x', isDefault: false, type: 'user' }
  const change = { model: name, saved: [UserGlossaryBook.create(texts, new FakeClock())] }
  // The same change is stored twice: as data from the backend, and as something that still waits
  // to be sent.
  await syncedDB.change(change)
  await waitingDB.add('anna', change)
  await userDB.initDB()
  await userDB.closeDB()
  await damage('userData.db')
  await tablesOf('anna').wordHistoryTable.clearWords() // finds the damage, and has the file set aside
  await databases.reset('en_US', isEverything)
  expect([(await syncedDB.read(name, {})).length, (await waitingDB.getAll()).length]).toEqual([count, count])
  const copy = databaseFiles.export(`userData.db.damaged-${Date.UTC(2027, 0, 1)}`)
  // In the first case the awaited export is the check itself: it would reject if the reset had
  // removed the copy. In the second the copy has to be gone, as it holds the learner's data, too.
  await (isEverything ? expect(copy).rejects.toThrow('no database') : copy)
})

test('a learner who has deleted the account leaves nothing here, and takes nothing of others along', async () => {
  const { databases, tablesOf } = await openTestDatabases()
  const { syncedDB, waitingDB } = databases
  const { name } = UserGlossaryBook
  // Both learners get one row in each of four places, so that a deletion that reaches too far
  // shows up with the second one.
  for (const userId of ['anna', 'ben']) {
    const texts = { userId, name: 'Travel', glossaryBookId: userId, isDefault: false, type: 'user' }
    await syncedDB.keep(userId, { model: name, saved: [UserGlossaryBook.create(texts, new FakeClock())] })
    await waitingDB.itemTable.add('letters', [{ owner: userId, item: {} }], 5)
    await tablesOf(userId).wordHistoryTable.addWord({ dictId: 'a', name: 'apple', description: '' })
  }
  // The first id owns nothing here. That must not keep the rows of the other one from being
  // deleted.
  await databases.forgetLearner(['api-anna', 'anna'], 'anna')
  // In the order synced rows, waiting changes, waiting items, word history. `getNext` gives a
  // single change or nothing, so it is turned into 1 or 0.
  const countOf = async (userId: string) => [
    (await syncedDB.read(name, { where: { userId } })).length,
    (await waitingDB.getNext(userId)) ? 1 : 0,
    (await waitingDB.itemTable.getAll('letters', userId)).length,
    (await tablesOf(userId).wordHistoryTable.getWords()).length,
  ]
  expect([await countOf('anna'), await countOf('ben')]).toEqual([
    [0, 0, 0, 0],
    [1, 1, 1, 1],
  ])
})

test('a reset brings back the first state', async () => {
  const { databases, preferences, files } = await openTestDatabases({
    starters: { [search]: await searchFile('apple') },
  })
  await files.write('search.db', await searchFile('pear'))
  await databases.dictSearchDB.upgradeDB(5, 'search.db', true)
  await databases.userDB.glossaryBookWordTable.replaceWords('book', ['pear'])
  const { translationTable } = databases.dictLanguageDB
  // Neither language has a starter, so each begins empty and gets one row. The reset names only
  // "en_US" but has to empty the other one as well.
  for (const language of ['zh_CN', 'en_US']) await translationTable.insertData({ dictId: 'id-pear' }, language)
  await databases.reset('en_US')
  for (const language of ['zh_CN', 'en_US']) expect(await translationTable.getTotalCount(language)).toBe(0)
  expect(await databases.dictSearchDB.wordTable.searchWord('apple')).toBeDefined()
  expect(await databases.userDB.glossaryBookWordTable.getWords('book')).toEqual([])
  expect(preferences.get('dbVersion_dict_search.db')).toBe('4')
  // The mark of the full edition is removed and not set to false. If it stayed, the app's own file
  // would pass for the full one.
  expect(preferences.get('dbVersion_dict_search.db_isFull')).toBeUndefined()
})

test('words that come unencrypted are encrypted on the phone', async () => {
  const sql = `PRAGMA page_size=4096; ${tables.search.createTable} INSERT INTO search (name) VALUES ('transparent')`
  const starters = { [search]: await makeDatabase(sql) }
  const { databases, databaseFiles } = await openTestDatabases({ password: 'secret', starters })
  const find = () => databases.dictSearchDB.wordTable.searchWord('transparent')
  expect(await find()).toBeDefined()
  const bytes = await databaseFiles.export(search)
  // Latin-1 turns each byte into one character, so plain text would show anywhere in the file.
  // Neither the word nor the signature that begins an unencrypted SQLite file may appear.
  expect(new TextDecoder('latin1').decode(bytes)).not.toMatch(/transparent|SQLite/)
  // Closing makes the next search open the encrypted file from the beginning, which shows that the
  // password fits what was written.
  await databases.dictSearchDB.closeDB()
  expect(await find()).toBeDefined()
})

test('the dictionary lies encrypted, and a file under another password is replaced', async () => {
  // The apostrophe is there on purpose: it would end a quoted text in SQL too early if it weren't
  // escaped.
  const password = "it's secret"
  const { databases, databaseFiles } = await openTestDatabases({ password })
  await databases.dictSearchDB.wordTable.insertData({ dictId: '1', name: 'transparent', description: '' })
  const bytes = await databaseFiles.export(search)
  expect(new TextDecoder('latin1').decode(bytes)).not.toMatch(/transparent|SQLite/)

  const starter = await makeDatabase(tables.search.createTable, password)
  const other = await openTestDatabases({ starters: { [search]: starter }, password: 'other' })
  // Here it is the app's own file that can't be read, so there is nothing left to replace it with,
  // and the opening fails. Version 0 shows that the file wasn't recorded as installed.
  await expect(other.databases.dictSearchDB.initDB()).rejects.toThrow('not a database')
  expect(await other.databases.dictSearchDB.getVersion()).toBe(0)
  // One that is there already under another password, or without any, counts as damaged.
  await databaseFiles.install({ name: search }, new Uint8Array(await (await searchFile('old')).arrayBuffer()), () => {})
  await databases.dictSearchDB.closeDB()
  // The unencrypted file had "old" in it. That it isn't found shows that the file was replaced and
  // not read as it was.
  expect(await databases.dictSearchDB.wordTable.searchWord('old')).toBeUndefined()
  // The counterpart: the same starter opens under its own password and gets its version.
  const same = await openTestDatabases({ starters: { [search]: starter }, password })
  await same.databases.dictSearchDB.initDB()
  expect(await same.databases.dictSearchDB.getVersion()).toBe(4)
})
