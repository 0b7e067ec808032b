/*
 * Checks how a text in two languages is paired, from plain text through `divideText` to
 * `pairLanguages`. The cases cover both ways of pairing, by lines that take turns and by runs of
 * sentences, and the texts that must be left alone.
 */
import { expect, test } from 'vitest'
import { pairLanguages } from './pairLanguages'
import { divideText } from './sentences'

/**
 * Gives undefined, not an empty list, where the languages can't be paired.
 */
const pair = (text: string) => {
  const pairs = pairLanguages(text, divideText(text, false))
  return pairs?.sentences.map(({ sentence }, index) => [sentence, pairs.translations[index]])
}

test.each([
  ['below', 'I am late.\n我迟到了。\n\nWhy? It rained.\n为什么？下雨了。'],
  ['above', '我迟到了。\nI am late.\n\n为什么？下雨了。\nWhy? It rained.'],
  ['beside', 'I am late. 我迟到了。\nWhy? It rained. 为什么？下雨了。'],
  ['some lines after', 'I am late.\nWhy?\nIt rained.\n\n我迟到了。\n为什么？\n下雨了。'],
])('takes the Chinese %s each line as its translation', (_, text) => {
  expect(pair(text)).toEqual([
    ['I am late.', '我迟到了。'],
    ['Why?', '为什么？'],
    ['It rained.', '下雨了。'],
  ])
})

test('takes the Chinese after a heading or a word to learn as its translation', () => {
  expect(pair('At the Station 在车站\nrun out of 用完\n1. Where is it? 它在哪儿？')).toEqual([
    ['At the Station', '在车站'],
    ['run out of', '用完'],
    ['1. Where is it?', '它在哪儿？'],
  ])
})

// "02" has no letters, so it isn't counted as said. The Chinese after it makes two pieces for one
// English sentence, so all of it goes to the last one.
test('gives the number above a part no translation', () => {
  expect(pair('I am late. 我迟到了。\n02\n“Why?” I asked. “为什么？”我问。')).toEqual([
    ['I am late.', '我迟到了。'],
    ['02', ''],
    ['“Why?” I asked.', '“为什么？”我问。'],
  ])
})

test('shows the Chinese of a paragraph at its end where its sentences are others', () => {
  expect(pair('I was late. It rained.\n因为下雨，我迟到了。')).toEqual([
    ['I was late.', ''],
    ['It rained.', '因为下雨，我迟到了。'],
  ])
})

// The town has 7 English words before 2 Chinese signs, and 2 + 1 is not above 7 * 0.7 = 4.9, so it
// is no translation.
test.each([
  ['English', 'I am late.\nIt rained.'],
  ['a text with some Chinese', '迟到\nI am late.\nIt rained.\n下雨了。'],
  ['a text with a Chinese note', 'I am late.\nIt rained all day, and the bus did not come.\n选自日报'],
  ['a name in Chinese', 'I live in a small town near 苏州.\nIt is a quiet place.'],
  ['nothing', ''],
])('leaves %s as it is', (_, text) => {
  expect(pair(text)).toBeUndefined()
})
