import { expect, test } from 'vitest'
import { parseWords } from './parseWords'

test.each([
  ['of equal words the first stays, as it is written', 'Apple\napple\n APPLE \r\nbanana', ['Apple', 'banana']],
  [
    'only the ends lose their punctuation',
    "Hello, world!\ndon't\nwell-known.\n“café”",
    ['Hello, world', "don't", 'well-known', 'café'],
  ],
  [
    'a pair of brackets stays whole',
    'look forward to (doing sth.)\n(to) go!\n(apple)\nbe （good） at.\nlook (看) at\n1) pear',
    ['look forward to (doing sth.)', '(to) go', 'apple', 'be (good) at', 'look at', '1) pear'],
  ],
  ['translations beside a word stay behind', 'apple 苹果\n香蕉 banana\n樱桃\n, .\n\n', ['apple', 'banana']],
])('%s', (_, text, words) => {
  expect(parseWords(text)).toEqual(words)
})
