/*
 * Pins down how the file of a PDF is named and what its document says for incomplete articles.
 */
import { expect, test } from 'vitest'
import { ArticlePdfDocument } from './ArticlePdfDocument'

// In the last row the emoji takes five UTF-16 units: 78 + 5 = 83 is over 80, so it is left out
// whole, and the "b" after it goes too.
test.each([
  [{ title: 'Go/No-Go: A*Plan?', enTitle: ' ' }, 'Go-No-Go- A-Plan-.pdf'],
  [{ title: '红色的风筝', enTitle: 'The  Red\nKite' }, 'The Red-Kite.pdf'],
  [{ title: ' ', enTitle: null }, 'tavrino-article.pdf'],
  [{ title: null, enTitle: `${'a'.repeat(78)}👩‍🚀b` }, `${'a'.repeat(78)}.pdf`],
])('names the file of %j', (titles, name) => expect(ArticlePdfDocument.nameFile(titles)).toBe(name))

test('leaves empty sentences out, keeps the numbers of the others, and counts only words that are there', () => {
  const article = { title: 'Kite', enTitle: 'Kite', from: null, author: null, vocabularyLevel: 'A1' }
  const transcript = [
    { sentence: ' Don’t run. ', translation: '' },
    { sentence: '', translation: ' ' },
    { sentence: '', translation: '风' },
  ]
  // "Don’t" is one word, so two are counted, and the placeholder for missing English adds none.
  // Source and author are null and leave no fact; the English title equals the title and is
  // dropped.
  expect(ArticlePdfDocument.fromArticle(article, transcript, new Date(2027, 0, 3, 9, 5))).toEqual({
    title: 'Kite',
    englishTitle: undefined,
    facts: ['Generated: 2027-01-03 09:05', 'Level: A1', 'Words: 2'],
    sentences: [
      { number: 1, english: 'Don’t run.', translation: '暂无中文翻译' },
      { number: 3, english: '(No English text)', translation: '风' },
    ],
  })
})
