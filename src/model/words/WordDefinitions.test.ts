import { expect, test, vi } from 'vitest'
import { ValueStore } from '#/base/Store'
import { WordDefinitions } from './WordDefinitions'
import type { WordDetailsUpdate } from './WordRepository'

function open() {
  const asked: (readonly string[])[] = []
  const dictionary = {
    async getWords(words: readonly string[]) {
      asked.push(words)
      const language = dictMode.dbLanguage
      return words.map((name) =>
        name === 'qwx' ? undefined : { dictId: name, name, description: `${name} in ${language}` },
      )
    },
    wordDetailsUpdates: new ValueStore<WordDetailsUpdate | undefined>(undefined),
  }
  const language = new ValueStore('zh_CN')
  const dictMode = {
    get dbLanguage() {
      return language.value
    },
    subscribe: language.subscribe,
  }
  const definitions = new WordDefinitions(dictionary, dictMode)
  const of = (word: string) => definitions.state.words.get(word)
  return { definitions, asked, language, updates: dictionary.wordDetailsUpdates, of }
}

test('rows that come in sight together are looked up together, and each word once', async () => {
  const { definitions, asked, of } = open()
  for (const word of ['Apple', 'qwx', 'Apple']) definitions.want(word)
  await vi.waitFor(() => expect(of('apple')?.description).toBe('Apple in zh_CN'))
  expect(of('qwx')).toBeNull()
  for (const word of ['apple', 'qwx']) definitions.want(word)
  definitions.want('pear')
  await vi.waitFor(() => expect(of('pear')).toBeDefined())
  expect(asked).toEqual([['Apple', 'qwx'], ['pear']])
})

test('another language of the dictionary has other definitions', async () => {
  const { definitions, language, updates, of } = open()
  definitions.want('apple')
  await vi.waitFor(() => expect(of('apple')).toBeDefined())
  language.value = 'ja'
  expect(of('apple')).toBeUndefined()
  definitions.want('pear')
  await vi.waitFor(() => expect(of('pear')?.description).toBe('pear in ja'))

  const wordInfo = { dictId: 'a', name: 'apple', description: 'found online' }
  updates.value = { word: 'apple', dictLanguage: 'zh_CN', wordInfo }
  expect(of('apple')).toBeUndefined()
  updates.value = { word: 'Apple', dictLanguage: 'ja', wordInfo }
  expect(of('apple')).toBe(wordInfo)
})
