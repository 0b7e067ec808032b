import { expect, test } from 'vitest'
import { AiCoachLink } from './AiCoachLink'
import { normalizeLineBreaksToParagraphs, prepareTextForRendering } from './prepareTextForRendering'
import { takeSentences, toSpokenText } from './spokenText'

test.each([
  [
    'sentence://tap?text=I+am%20fine.&translation=%E5%A5%BD',
    { scheme: 'sentence', value: 'I am fine.', translation: '好' },
  ],
  ['sentence://tap?text=I%2520am', { scheme: 'sentence', value: 'I am' }],
  ['sentence://tap?text=100%25%20sure', { scheme: 'sentence', value: '100% sure' }],
  ['dict.word://?word=fine', { scheme: 'dict.word', value: 'fine' }],
  ['sentence://other?text=I', undefined],
  ['sentence://tap/path?text=I', undefined],
  ['sentence://tap?text=', undefined],
  ['sentence://tap?text=%E5%A', undefined],
  ['DICT.WORD://?word=fine', undefined],
  ['https://example.com?word=fine', undefined],
])('reads the link %s', (target, link) => {
  expect(AiCoachLink.tryParse(target)).toEqual(link)
})

test.each([
  ['<h2>Tip</h2><p>One<br>two</p>', false, '\n\n## Tip\n\nOne\ntwo\n'],
  ['Go on. [Yes](send://?text=Yes) [No](send://?text=No)', false, 'Go on. '],
  ['Say [I am fi', true, 'Say '],
  ['Say [I am fine](sentence://tap?te', true, 'Say '],
  ['Say [I am fi', false, 'Say [I am fi'],
])('prepares %j', (text, isActiveStream, prepared) => {
  expect(prepareTextForRendering(text, isActiveStream)).toBe(prepared)
})

test('gives each line with a card a paragraph of its own, but for texts with code', () => {
  const card = '[Hi](sentence://tap?text=Hi)'
  expect(normalizeLineBreaksToParagraphs(`Try:  \n- ${card}\n•\n· ${card}`)).toBe(`Try:\n\n${card}\n\n${card}`)
  for (const text of ['One\ntwo', `${card}\n\`\`\`\ncode\n\`\`\``, '[Hi](sentence://nowhere?text=Hi)\ntwo'])
    expect(normalizeLineBreaksToParagraphs(text)).toBe(text)
})

test.each([
  ['Ask Dr. Li. It costs 3.50 pounds. Then', false, ['Ask Dr. Li.', 'It costs 3.50 pounds.'], ' Then'],
  ['Yes!no, e.g. J. Smith', false, [], 'Yes!no, e.g. J. Smith'],
  ['好。的 ok?', false, ['好。', '的 ok?'], ''],
  ['One\nTwo ', true, ['One', 'Two'], ''],
])('cuts %j into sentences', (text, isFinal, sentences, remainder) => {
  expect(takeSentences(text, isFinal)).toEqual({ sentences, remainder })
})

test('reads a text aloud without its marks', () => {
  const text = '## Well\n- **I** `am` _fine_ 😀 → [good](sentence://tap?text=good)\n1. a_b_c'
  expect(toSpokenText(text)).toBe('Well I am fine good abc')
})
