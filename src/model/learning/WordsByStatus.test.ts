/*
 * Drives the word list of a book against small in-memory sources for words, statuses and the
 * reset. The helper opens a list that is still loading, so a test has to await load() before it
 * reads a group. It also hands out the switch that settles a pending reset, which lets a test look
 * at the list while the reset is still under way.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { type WordGroup, WordsByStatus } from './WordsByStatus'

const clock = new FakeClock()
const book = UserGlossaryBook.create(
  { userId: 'anna', name: 'Fruit', glossaryBookId: '1', isDefault: false, type: 'user' },
  clock,
)

function open(
  words: readonly string[] | undefined,
  statuses: Readonly<Record<string, string>> = {},
  wordsOfDay: readonly string[] = [],
) {
  // Promise runs its callback at once, so this placeholder is already replaced by the real
  // resolver when open returns.
  let answer = (_isKept: boolean) => {}
  const answered = new Promise<boolean>((resolve) => {
    answer = resolve
  })
  const list = new WordsByStatus(book, wordsOfDay, {
    books: { getWords: async () => words?.map((word) => ({ id: word, word, addTime: '' })) },
    statuses: {
      getAllLearningStatuses: async () =>
        Object.entries(statuses).map(([word, learningStatus]) =>
          UserWordLearningStatus.create({ userId: 'anna', word, learningStatus }, clock),
        ),
    },
    learning: { resetWordLearningFromList: () => answered },
  })
  const namesOf = (group: WordGroup) => list.state.groups[group].map(({ word }) => word)
  return { list, answer, namesOf }
}

test('words stand in the group of their very spelling, a strange status only among all', async () => {
  // "Apple" finds no status under "apple" and so counts as unseen. Capitals sort before small
  // letters, which puts it first.
  const { list, namesOf } = open(['pear', 'Apple', 'cherry', 'fig'], { apple: 'done', pear: 'done', fig: 'forgotten' })
  await list.load()
  expect(namesOf('all')).toEqual(['Apple', 'cherry', 'fig', 'pear'])
  expect(namesOf('unseen')).toEqual(['Apple', 'cherry'])
  expect(namesOf('done')).toEqual(['pear'])
})

test('the words of the day have a list of their own, those of other books among them', async () => {
  const { list, namesOf } = open(['pear', 'fig'], { pear: 'reviewing' }, ['pear', 'map'])
  await list.load()
  expect([namesOf('day'), namesOf('all')]).toEqual([
    ['map', 'pear'],
    ['fig', 'pear'],
  ])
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
  // Not awaited on purpose: relearn changes the group before its first await, so the next line
  // sees the move while the reset is pending.
  const isReset = pear && list.relearn(pear)
  expect(namesOf('unseen')).toEqual(['pear'])
  answer(isKept)
  expect(await isReset).toBe(isKept)
  expect([namesOf('unseen'), namesOf('done')]).toEqual([unseen, done])
})
