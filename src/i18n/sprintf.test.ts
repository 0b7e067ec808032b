import { expect, test } from 'vitest'
import { fillPlaceholders } from './sprintf'

test.each([
  ['a lone placeholder takes the first value', 'Article: %s', ['Cats'], 'Article: Cats'],
  ['whatever its number', 'Reviewing %2s words', ['7', '9'], 'Reviewing 7 words'],
  ['without values the text stays as it is', 'Article: %s', [], 'Article: %s'],
  ['two plain placeholders are the same value', '%s and %s', ['a', 'b'], 'a and a'],
  ['a plain one among numbered ones leaves those', '%1s of %2s, %s', ['a', 'b'], '%1s of %2s, a'],
  ['numbered ones take theirs', 'Unseen %3s/%1s (%2s)', ['a', 'b', 'c'], 'Unseen c/a (b)'],
  ['a missing value leaves nothing', '%1s (%2s/%3s)', ['a', null], 'a (/)'],
  ['two digits are no placeholder', '%12s %s', ['a'], '%12s a'],
  ['a value is never read as a pattern', 'Saved %s', ['$& 100%s'], 'Saved $& 100%s'],
  ['nor as another placeholder', '%1s %2s', ['%2s', 'b'], '%2s b'],
])('%s', (_, text, values, filled) => {
  expect(fillPlaceholders(text, values)).toBe(filled)
})

test.each([
  ['en', '%1s {word is|words are} right and %2s {is|are} wrong', [1, 0], '1 word is right and 0 are wrong'],
  ['de', '%s {Wort|Wörter}', ['1'], '1 Wort'],
  ['de', '%s {Wort|Wörter}', [0], '0 Wörter'],
  ['es', '%s {palabra|palabras}', ['1000000'], '1000000 palabras'],
  ['ru', '%s {слово|слова|слов}', ['21'], '21 слово'],
  ['ru', '%s {слово|слова|слов}', ['12'], '12 слов'],
  ['ar', '%s {كلمة|كلمة|كلمتان|كلمات|كلمة|كلمة}', ['3'], '3 كلمات'],
  ['de', '{Bleibt|Bleiben} %s', [1], 'Bleibt 1'],
  ['de', '%2s von %1s {Wort|Wörtern}, %3s {Satz|Sätze}', [1, 9, 2], '9 von 1 Wort, 2 Sätze'],
  ['he', '{שעה|שעות}', [1], 'שעה'],
  ['de', '%s {Wort|Wörter}', ['viele'], 'viele Wörter'],
  ['de', 'Name: %s', ['{a|b}'], 'Name: {a|b}'],
])('%s: "%s" with %j reads "%s"', (language, text, values, filled) => {
  expect(fillPlaceholders(text, values, language)).toBe(filled)
})
