import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { BookWords, type WordGroup } from './BookWords'

const clock = new FakeClock()
const book = UserGlossaryBook.create(
  { userId: 'anna', name: 'Fruit', glossaryBookId: '1', isDefault: false, type: 'user' },
  clock,
)

function open(words: readonly string[] | undefined, statuses: Readonly<Record<string, string>> = {}) {
  let answer = (_isKept: boolean) => {}
  const answered = new Promise<boolean>((resolve) => {
    answer = resolve
  })
  const asked: string[][] = []
  const list = new BookWords(book, {
    books: { getWords: async () => words?.map((word) => ({ id: word, word, addTime: '' })) },
    statuses: {
      getAllLearningStatuses: async () =>
        Object.entries(statuses).map(([word, learningStatus]) =>
          UserWordLearningStatus.create({ userId: 'anna', word, learningStatus }, clock),
        ),
    },
    learning: { resetWordLearningFromList: () => answered },
    dictionary: {
      async getWords(part) {
        asked.push([...part])
        return part.map((name) => (name === 'unknown' ? undefined : { dictId: name, name, description: `a ${name}` }))
      },
    },
  })
  const namesOf = (group: WordGroup) => list.state.groups[group].map(({ word }) => word)
  return { list, answer, asked, namesOf }
}

test('words stand in the group of their very spelling, a strange status only among all', async () => {
  const { list, namesOf } = open(['pear', 'Apple', 'cherry', 'fig'], { apple: 'done', pear: 'done', fig: 'forgotten' })
  await list.load()
  expect(namesOf('all')).toEqual(['Apple', 'cherry', 'fig', 'pear'])
  expect(namesOf('unseen')).toEqual(['Apple', 'cherry'])
  expect(namesOf('done')).toEqual(['pear'])
})

test('a book that cannot be read is no empty book', async () => {
  const { list } = open(undefined)
  await list.load()
  expect(list.state.status).toBe('failed')
})

test.each([
  [true, ['pear'], []],
  [false, [], ['pear']],
])('a word that is learned anew moves at once, and stays there if that was kept: %s', async (isKept, unseen, done) => {
  const { list, answer, namesOf } = open(['pear'], { pear: 'done' })
  await list.load()
  const [pear] = list.state.groups.done
  const isReset = pear && list.relearn(pear)
  expect(namesOf('unseen')).toEqual(['pear'])
  answer(isKept)
  expect(await isReset).toBe(isKept)
  expect([namesOf('unseen'), namesOf('done')]).toEqual([unseen, done])
})

test('definitions come in parts, and only those that are missing', async () => {
  const words = Array.from({ length: 150 }, (_, at) => `word${at + 100}`)
  const { list, asked } = open([...words, 'unknown'])
  await list.load()
  await list.define(list.state.groups.all.slice(1, 3))
  await list.defineGroup('unseen')
  expect(asked.map(({ length }) => length)).toEqual([2, 100, 49])
  expect(list.state.definitions.get('word249')?.description).toBe('a word249')
  expect(list.state.isLoadingDefinitions).toBe(false)
})
