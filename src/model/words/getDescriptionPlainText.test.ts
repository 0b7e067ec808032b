/*
 * Checks how a description is flattened to one line, and that a missing, broken or slow pattern
 * gives way to the default one.
 */
import { expect, test } from 'vitest'
import { getDescriptionPlainText } from './getDescriptionPlainText'

/**
 * The line break turns into two blanks before the pattern is applied; the blank at the end is
 * trimmed.
 */
const description = 'n. `apple`\nv. to <b>pick</b> '

test.each([
  ['without a pattern', null, 'n. apple  v. to <b>pick</b>'],
  ['a group that stays', '<b>([^<]+)</b>|`', 'n. apple  v. to pick'],
  ['no group', '</?[a-z]>|(?:`)', 'n. apple  v. to pick'],
  ['one that is unreadable', '(`', 'n. apple  v. to <b>pick</b>'],
])('a description becomes one line: %s', (_, pattern, text) => {
  expect(getDescriptionPlainText(description, pattern)).toBe(text)
})

test('a word without a description has an empty line', () => {
  expect(getDescriptionPlainText(null, null)).toBe('')
})

test.each(['(x+x+)+y', '(?:x|x)*y', '(x|x)(x|x)(x|x)y', '.*.*.*y', '(x{1,9}){1,99}y', '[)]*(x*)*y', '(?=(x+))+y'])(
  'the pattern %s can take minutes and is not used',
  (pattern) => {
    // None of these patterns matches a backtick, so their absence from the result shows that the
    // default pattern did the work.
    expect(getDescriptionPlainText(`\`${'x'.repeat(500)}\``, pattern)).toBe('x'.repeat(500))
  },
)
