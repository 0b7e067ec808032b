import { expect, test } from 'vitest'
import { TypingInputHandler } from './TypingInputHandler'

const marks = { correct: '.', incorrect: 'x', pending: '?' }

/** The new text, its marks and what is said of the input. */
function judge(userInput: string, previousInput: string, target: string) {
  const result = TypingInputHandler.handleInput(userInput, previousInput, target)
  const flags = (['isComplete', 'hasWordError', 'isRejected'] as const).filter((flag) => result[flag])
  return [result.displayText, result.characterStatuses.map((status) => marks[status]).join(''), ...flags]
}

test.each([
  // Letters from A to Z are typed, in any case; the rest appears by itself.
  ['C', '', 'cat, dog.', ['c', '.']],
  ['cat', 'ca', 'cat, dog.', ['cat, ', '.....']],
  ['cat, dog', 'cat, do', 'cat, dog.', ['cat, dog.', '.........', 'isComplete']],
  ['CAT', 'ca', 'Cat', ['Cat', '...', 'isComplete']],
  ['don', 'do', "don't", ["don'", '....']],
  ['caf', 'ca', 'café au lait', ['café ', '.....']],
  [' ', '', '(a) b', ['', '']],
  ['a', '', '(a) b', ['(a) ', '....']],
  ['catsx', 'cats', 'cats', ['cats', '....', 'isComplete']],
  ['1', '', '2027', ['', '', 'isComplete']],

  // A wrong letter shows as it was typed. In the last word it only keeps the text from being complete.
  ['cat, X', 'cat, ', 'cat, dog.', ['cat, X', '.....x']],
  ['dox', 'do', 'dog.', ['dox.', '..x.']],
  ['dox.y', 'dox.', 'dog.', ['dox.', '..x.', 'isRejected']],

  // In a word before, it stops all that follows until it is mended.
  ['cax', 'ca', 'cat, dog.', ['cax,', '..x.', 'hasWordError']],
  ['cax,d', 'cax,', 'cat, dog.', ['cax,', '..x.', 'hasWordError', 'isRejected']],
  ['cax, ', 'cax,', 'cat, dog.', ['cax,', '..x.', 'hasWordError', 'isRejected']],
  ['cax', 'cax,', 'cat, dog.', ['cax', '..x', 'hasWordError']],
  ['ca', 'cax', 'cat, dog.', ['ca', '..']],

  // Deleting leads to the letter before, and is never refused.
  ['cat,', 'cat, ', 'cat, dog.', ['cat', '...']],
  ['dox..', 'dox...', 'dog...', ['dox', '..x']],
])('%j after %j for %j', (userInput, previousInput, target, expected) => {
  expect(judge(userInput, previousInput, target)).toEqual(expected)
})

test('white space at the end of a target ends no word', () => {
  expect(judge('cax', 'ca', 'cat ')).toEqual(['cax ', '..x.'])
})
