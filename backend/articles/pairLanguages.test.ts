import { expect, test } from 'vitest'
import { pairLanguages } from './pairLanguages'
import { divideText } from './sentences'

const pair = (text: string) => {
  const pairs = pairLanguages(text, divideText(text, false))
  return pairs?.sentences.map(({ sentence }, index) => [sentence, pairs.translations[index]])
}

test.each([
  ['below', 'I am late.\n我迟到了。\n\nWhy? It rained.\n为什么？下雨了。'],
  ['above', '我迟到了。\nI am late.\n\n为什么？下雨了。\nWhy? It rained.'],
])('takes the Chinese %s each line as its translation', (_, text) => {
  expect(pair(text)).toEqual([
    ['I am late.', '我迟到了。'],
    ['Why?', '为什么？'],
    ['It rained.', '下雨了。'],
  ])
})

test('shows the Chinese of a paragraph at its end where its sentences are others', () => {
  expect(pair('I was late. It rained.\n因为下雨，我迟到了。')).toEqual([
    ['I was late.', ''],
    ['It rained.', '因为下雨，我迟到了。'],
  ])
})

test.each([
  ['English', 'I am late.\nIt rained.'],
  ['a text with some Chinese', '迟到\nI am late.\nIt rained.\n下雨了。'],
  ['nothing', ''],
])('leaves %s as it is', (_, text) => {
  expect(pair(text)).toBeUndefined()
})
