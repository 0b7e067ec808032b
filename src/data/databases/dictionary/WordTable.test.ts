/*
 * Checks prefix search, inflected forms, frequencies, translated lists and spelling suggestions
 * against databases that are filled once and shared. Tests add rows and none removes them, so a
 * new word must not begin with a prefix that another test expects exact results for.
 */
import { beforeAll, expect, test } from 'vitest'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'

let databases: LocalDatabases

beforeAll(async () => {
  ;({ databases } = await openTestDatabases())
  // The numbers are frequencies. "500" is there to be found wrongly if the "%" of "50%" acted as a
  // wildcard.
  const words = {
    apple: 50,
    appetite: 70,
    Appalachia: 1,
    '50%': 3,
    '500': 9,
    go: 90,
    goner: 2,
    leave: 60,
    leaf: 30,
    left: 40,
    US: 5,
    us: 80,
  }
  for (const [name, frq] of Object.entries(words))
    await databases.dictSearchDB.wordTable.insertData({ dictId: `id-${name}`, name, description: `${name}!`, frq })
  // The order of the rows counts: "left" leads to "leave" because that row gets the lower id.
  // "odd" is inserted without a frequency.
  await databases.dictSearchDB.use((database) =>
    database.execute(`INSERT INTO tense (word, tenseWord, tenseType) VALUES
      ('go', 'went', 'p'), ('go', 'gone', 'd'), ('go', 'going', 'i'), ('leave', 'left', 'p'), ('leaf', 'left', 's');
      INSERT INTO search (dictId, name) VALUES ('id-odd', 'odd');`),
  )
  // Only two words get a translation; the others keep the description with "!" from the index.
  // "100%" and "100_" show whether wildcards are taken literally.
  const { translationTable } = databases.dictLanguageDB
  await translationTable.insertData({ dictId: 'id-apple', description: '苹果 100%' }, 'zh_CN')
  await translationTable.insertData({ dictId: 'id-go', description: '去；走 100_' }, 'zh_CN')
})

test.each([
  ['app', ['appetite', 'apple', 'Appalachia']],
  ['APP', ['appetite', 'apple', 'Appalachia']],
  ['50%', ['50%']],
  ['_pple', []],
  ["' OR 1 --", []],
])('finds the words that begin with %s, the most frequent first', async (prefix, expected) => {
  const rows = await databases.dictSearchDB.wordTable.searchWordsByName(prefix)
  expect(rows.map(({ name }) => name)).toEqual(expected)
})

// " Went" and "went" share one key and take the 90 of "go". "left" keeps its own 40 instead of the
// 60 of "leave". Unknown and empty words are left out, while a known word without a frequency
// counts as 0.
test('an inflected form is as frequent as its base word, unless it is a word of its own', async () => {
  const words = [' Went', 'went', 'LEFT', 'apple', 'odd', 'nothing', '']
  expect(await databases.dictSearchDB.wordTable.getWordFrequencies(words)).toEqual(
    new Map([
      ['went', 90],
      ['left', 40],
      ['apple', 50],
      ['odd', 0],
    ]),
  )
})

// "Us" matches neither spelling exactly and gets "us", the more frequent one with 80 against 5.
test('capitals only matter where they make another word', async () => {
  const { wordTable } = databases.dictSearchDB
  const found = await Promise.all(['Apple', 'US', 'us', 'Us'].map((word) => wordTable.searchWord(word)))
  expect(found.map((row) => row?.name)).toEqual(['apple', 'US', 'us', 'us'])
})

test('a base word has all of its forms', async () => {
  const { tenseTable } = databases.dictSearchDB
  expect((await tenseTable.searchTenseWords('go')).map(({ tenseWord }) => tenseWord)).toEqual(['went', 'gone', 'going'])
  expect(await tenseTable.searchWordByTenseWord('left')).toMatchObject({ word: 'leave' })
})

// The word itself leads even when a base word is more frequent: "left" has 40, "leave" 60. "go" is
// found both as the word and by its prefix, but is listed once.
test.each([
  ['went', ['go']],
  ['Gone', ['go', 'goner']],
  ['left', ['left', 'leave', 'leaf']],
  ['Left', ['left', 'leave', 'leaf']],
  ['go', ['go', 'goner']],
])('a search for "%s" finds the word itself and every word that it is a form of', async (prefix, expected) => {
  const rows = await databases.wordLookup.searchWordsByName(prefix, 'zh_CN')
  expect(rows.map(({ name }) => name)).toEqual(expected)
})

// By frequency alone, "ant" with 1 would come 61st, behind sixty words with 10, and a list ends
// after 50.
test('a rare word typed to its end is found among many more frequent ones', async () => {
  await databases.dictSearchDB.use((database) =>
    database.execute(`INSERT INTO search (dictId, name, frq) VALUES ('ant', 'ant', 1);
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 60)
      INSERT INTO search (dictId, name, frq) SELECT 'ant' || i, 'ant' || i, 10 FROM n;`),
  )
  expect((await databases.wordLookup.searchWordsByName('ant', 'zh_CN'))[0]?.name).toBe('ant')
})

test('lists show inflected forms with the definition of their base word', async () => {
  const found = await databases.wordLookup.getWords(['go', 'went', 'Gone', 'left', 'unknown'], 'zh_CN')
  expect(found.map((row) => row && [row.name, row.description])).toEqual([
    ['go', '去；走 100_'],
    ['went', '去；走 100_'],
    ['Gone', '去；走 100_'],
    ['left', 'left!'],
    undefined,
  ])
})

// "100" finds both words and lists "go" (90) before "apple" (50), although "apple" was translated
// first.
test('lists show the definitions of the chosen language, where there are any', async () => {
  const { wordLookup } = databases
  const describe = async (language: string) =>
    (await wordLookup.getWords(['apple', 'unknown', 'leave'], language)).map((row) => row?.description)
  expect(await describe('zh_CN')).toEqual(['苹果 100%', undefined, 'leave!'])
  expect(await describe('en_US')).toEqual(['apple!', undefined, 'leave!'])
  expect((await wordLookup.searchWordsByName('appl', 'zh_CN')).map((row) => row.description)).toEqual(['苹果 100%'])
  expect((await wordLookup.searchWordsByDescription('100%', 'zh_CN')).map((row) => row.name)).toEqual(['apple'])
  expect((await wordLookup.searchWordsByDescription('100', 'zh_CN')).map((row) => row.name)).toEqual(['go', 'apple'])
  expect(await wordLookup.searchWordsByDescription('100', 'en_US')).toEqual([])
})

// By description, the first 50 matches, 100 to 149, are taken before frequency plays a part; 20 of
// them remain, led by 149 and not 159.
test('lists are no longer than a learner reads', async () => {
  const { dictSearchDB, dictLanguageDB, wordLookup } = databases
  for (let index = 100; index < 160; index++) {
    const dictId = `id-${index}`
    await dictSearchDB.wordTable.insertData({ dictId, name: `many ${index}`, description: '', frq: index })
    await dictLanguageDB.translationTable.insertData({ dictId, description: `很多 ${index}` }, 'zh_CN')
  }
  const byName = await wordLookup.searchWordsByName('many', 'zh_CN')
  expect([byName.length, byName[0]?.name, byName.at(-1)?.name]).toEqual([50, 'many 159', 'many 110'])
  expect(await dictLanguageDB.translationTable.searchWordsByDescription('很多', 'zh_CN')).toHaveLength(50)
  const byDescription = await wordLookup.searchWordsByDescription('很多', 'zh_CN')
  expect([byDescription.length, byDescription[0]?.name]).toEqual([20, 'many 149'])
})

// The slips are swapped, missing, extra and wrong letters. "goign" is near "going", which leads on
// to its base word.
test.each([
  ['aplpe', ['apple']],
  ['aple', ['apple']],
  ['appple', ['apple']],
  ['Applw', ['apple']],
  ['appettite', ['appetite']],
  ['apalachia', ['Appalachia']],
  ['goign', ['go']], // a form
  ['zzzz', []],
])('finds what may be meant by %s', async (text, expected) => {
  const rows = await databases.wordLookup.findSimilarWords(text, 'zh_CN')
  expect(rows.map(({ name }) => name)).toEqual(expected)
})
