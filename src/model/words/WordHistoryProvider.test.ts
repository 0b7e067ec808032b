import { expect, test } from 'vitest'
import { ValueStore } from '#/base/Store'
import type { Word } from './Word'
import { WordHistoryProvider } from './WordHistoryProvider'

const word = (name: string, description: string | null = null): Word => ({ dictId: name, name, description })

function start(...names: string[]) {
  const stored = names.map((name) => word(name))
  const dictionary = {
    language: 'zh',
    isBroken: false,
    async getWords(words: readonly string[]) {
      const { language } = this
      await Promise.resolve()
      if (this.isBroken) throw new Error('in use')
      return words.map((name) => (name === 'gone' ? undefined : word(name, `${name} ${language}`)))
    },
  }
  const table = {
    addWord: async (added: Word) => void stored.unshift(added),
    getWords: async () => [...stored],
    clearWords: async () => void stored.splice(0),
  }
  const owner = new ValueStore('anna')
  const learner = {
    get state() {
      return { id: undefined, supabaseUserId: undefined, owner: owner.value }
    },
    subscribe: owner.subscribe,
  }
  const history = new WordHistoryProvider(table, dictionary, learner)
  const shown = () => history.state.items.map(({ name, description }) => `${name}: ${description}`)
  const isSettled = () => history.refreshItems({ word: 'none' })
  return { history, dictionary, stored, owner, shown, isSettled }
}

test('shows each word once, the latest first, also one that was looked up before the others were read', async () => {
  const { history, stored, shown, isSettled } = start('pear', 'apple', 'gone')
  await history.addItem(word('apple', 'new'))
  history.subscribe(() => {})
  await isSettled()
  expect(history.state.status).toBe('ready')
  expect(shown()).toEqual(['apple: apple zh', 'pear: pear zh', 'gone: null'])
  await history.addItem(word('Apple', 'a name'))
  await history.addItem(word('pear', 'new'))
  expect(shown()).toEqual(['pear: new', 'Apple: a name', 'apple: apple zh', 'gone: null'])
  expect(stored.slice(0, 3).map(({ name }) => name)).toEqual(['pear', 'Apple', 'apple'])
})

test('follows the language of the dictionary', async () => {
  const { history, dictionary, shown, isSettled } = start('pear', 'apple')
  history.subscribe(() => {})
  await isSettled()
  const first = history.refreshItems()
  dictionary.language = 'ja'
  await Promise.all([first, history.refreshItems({ word: 'apple' })])
  expect(shown()).toEqual(['pear: pear ja', 'apple: apple ja'])
})

test('is cleared for good', async () => {
  const { history, stored } = start('pear')
  history.subscribe(() => {})
  await history.clear()
  expect([history.state.items, stored]).toEqual([[], []])
})

test('says when it could not be read, and tries again for the next who looks', async () => {
  const { history, dictionary, isSettled, shown } = start('pear')
  dictionary.isBroken = true
  const off = history.subscribe(() => {})
  await isSettled().catch(() => {})
  expect(history.state.status).toBe('failed')
  off()
  dictionary.isBroken = false
  history.subscribe(() => {})
  await isSettled()
  expect([history.state.status, ...shown()]).toEqual(['ready', 'pear: pear zh'])
})

test('the next learner sees nothing of the words before, also of those that were just being read', async () => {
  const { history, stored, owner, shown, isSettled } = start('pear')
  history.subscribe(() => {})
  stored.splice(0, 1, word('apple'))
  owner.value = 'ben'
  expect(shown()).toEqual([])
  await isSettled()
  expect([history.state.status, ...shown()]).toEqual(['ready', 'apple: apple zh'])
})
