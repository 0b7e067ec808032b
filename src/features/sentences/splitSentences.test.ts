import { expect, test } from 'vitest'
import { limitText, splitSentences } from './splitSentences'

const lines = (count: number) => Array.from({ length: count }, (_, index) => `${index + 1}.`)

test.each([
  ['x'.repeat(1001), 'x'.repeat(1000), 'characters'],
  [`${lines(9).join('\n')}\n\n10.\n11.\n12.`, `${lines(9).join('\n')}\n\n10.`, 'sentences'],
  [`${lines(11).join('\n')}\n${'x'.repeat(1000)}`, lines(10).join('\n'), 'sentences'],
  [`\n${lines(10).join('\n')}\n`, `\n${lines(10).join('\n')}\n`, undefined],
])('a text goes as far as it can be added', (text, kept, excess) => {
  expect(limitText(text)).toEqual({ text: kept, excess })
})

test('each line is a sentence, which keeps its translation while others change', () => {
  const before = [
    { text: 'a', translation: '一', isRemoved: false },
    { text: 'b', translation: '二', isRemoved: true },
  ]
  expect(splitSentences('  b \r\n\n a', before)).toEqual([
    { text: 'b', translation: '', isRemoved: false },
    { text: 'a', translation: '一', isRemoved: false },
  ])
})
