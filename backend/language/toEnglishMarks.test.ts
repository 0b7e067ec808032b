/*
 * Checks that marks behind English words become English ones, with a space only where a word
 * follows directly, while times like "10:30", numbers like "1,000" and Chinese text stay whole.
 */
import { expect, test } from 'vitest'
import { toEnglishMarks } from './toEnglishMarks'

test.each([
  ['Hello，everyone！My name is Li Lei，and I like tea．', 'Hello, everyone! My name is Li Lei, and I like tea.'],
  ['He said：“Go！”\nShe left,too。', 'He said: “Go!”\nShe left, too.'],
  ['At 10：30 he paid 1,000 yuan；nobody asked.', 'At 10:30 he paid 1,000 yuan; nobody asked.'],
  ['I am late. 我用iPhone，很好。为什么？', 'I am late. 我用iPhone，很好。为什么？'],
])('writes %s with the marks of its language', (text, right) => {
  expect(toEnglishMarks(text)).toBe(right)
})
