import { expect, test } from 'vitest'
import { makeTitle } from './titles'

test.each([
  ['A letter to Mr. Smith\nDear Mr. Smith,', 'A letter to Mr. Smith'],
  [
    'My first week in Shanghai was full of small surprises. I lost my way twice.',
    'My first week in Shanghai was full of small surprises',
  ],
  [
    'The old clock in our village stopped one winter night, and nobody knew why.',
    'The old clock in our village stopped one winter night…',
  ],
  [
    'Oh, what a long and winding road it was that led us to the house of her uncle.',
    'Oh, what a long and winding road it was that led us to the…',
  ],
])('a title ends where something ends: %s', (text, title) => {
  expect(makeTitle(text)).toBe(title)
})
