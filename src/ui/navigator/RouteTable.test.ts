/*
 * Checks how names find their page: with or without the leading slash, with free text in either
 * encoding, and with a fallback for what can't be matched.
 */
import { expect, test } from 'vitest'
import { utf8Encode } from '#/base/encoding'
import { RouteTable } from './RouteTable'

const table = new RouteTable(
  {
    '/home': () => 'home',
    'home/mine': () => 'mine',
    '/home/glossary': (parameters) => `glossary ${parameters.get('showBackButton')}`,
    '/word': (parameters) => `word ${parameters.getText('word')}`,
    '/web': (parameters) => `web ${parameters.getText('url')}`,
  },
  () => '404',
)

const address = 'https://example.org/a/b?title=x&y=1'

// "/home%2Fmine" stays one segment and so misses "home/mine"; a lone "%" can't be decoded, is kept
// as it is and finds nothing.
test.each([
  ['/', 'home'],
  ['/home', 'home'],
  ['home/mine', 'mine'],
  ['/home/mine', 'mine'],
  ['/home/glossary?showBackButton=true', 'glossary true'],
  ['/word?word=ice+cream%21', 'word ice cream!'],
  [`/word?word=${utf8Encode('naïve 天真')}`, 'word naïve 天真'],
  [`/web?url=${utf8Encode(address)}`, `web ${address}`],
  [`/web?url=${encodeURIComponent(address)}`, `web ${address}`],
  [`/web?url=${address}`, '404'], // its slashes split the name
  ['/home%2Fmine', '404'],
  ['/nowhere', '404'],
  ['/%', '404'],
])('%s opens %s', (name, page) => {
  expect(table.build(name)).toBe(page)
})
