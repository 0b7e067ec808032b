/*
 * Runs `parseWords` over small lists, each row holding a title, the typed text and the words that
 * are to remain.
 */
import { expect, test } from 'vitest'
import { parseWords } from './parseWords'

// In `look (看) at` the foreign letter goes first, which leaves empty brackets that then become one
// space. `1.5 litres` keeps its number because a digit follows the dot, unlike in `1. abandon`.
test.each([
  ['of equal words the first stays, as it is written', 'Apple\napple\n APPLE \r\nbanana', ['Apple', 'banana']],
  [
    'only the ends lose their punctuation',
    "Hello, world!\ndon't\nwell-known.\n“café”",
    ['Hello, world', "don't", 'well-known', 'café'],
  ],
  [
    'a pair of brackets stays whole',
    'look forward to (doing sth.)\n(to) go!\n(apple)\nbe （good） at.\nlook (看) at',
    ['look forward to (doing sth.)', '(to) go', 'apple', 'be (good) at', 'look at'],
  ],
  ['translations beside a word stay behind', 'apple 苹果\n香蕉 banana\n樱桃\n, .\n\n', ['apple', 'banana']],
  [
    'as does all else that a printed list tells of a word',
    '1. abandon [əˈbændən] v. 放弃 n. 放任\n2) pear /peə(r)/\n３、bread n. 面包\n1.5 litres\nand/or\na.m.',
    ['abandon', 'pear', 'bread', '1.5 litres', 'and/or', 'a.m.'],
  ],
])('%s', (_, text, words) => {
  expect(parseWords(text)).toEqual(words)
})
