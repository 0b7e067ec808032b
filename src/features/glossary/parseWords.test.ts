import { expect, test } from 'vitest'
import { parseWords } from './parseWords'

test.each([
  ['of equal words the first stays, as it is written', 'Apple\napple\n APPLE \r\nbanana', ['Apple', 'banana']],
  [
    'only the ends lose their punctuation',
    "Hello, world!\ndon't\nwell-known.\n“café”",
    ['Hello, world', "don't", 'well-known', 'café'],
  ],
  ['translations beside a word stay behind', 'apple 苹果\n香蕉 banana\n樱桃\n, .\n\n', ['apple', 'banana']],
])('%s', (_, text, words) => {
  expect(parseWords(text)).toEqual(words)
})
