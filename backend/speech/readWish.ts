import { normalizeENPunctuation } from '#/base/text/normalizeENPunctuation'
import type { Wish } from './Speech'

/** Ten minutes of speech. */
const longestText = 10_000
/** Words spelled letter by letter: `<spell split-time="300">cat</spell>`. */
const spelling = /^<spell\b[^>]*>(.*)<\/spell>$/s
const signs: Readonly<Record<string, string>> = { '&amp;': '&', '&lt;': '<', '&gt;': '>' }

/** A text as the voices can read it. */
const plain = (text: string) =>
  normalizeENPunctuation(text)
    .normalize('NFD')
    .replaceAll(/\p{M}/gu, '') // the voices know no accents
    .replaceAll(/([^a-z0-9\s])[^a-z0-9\s]+/gi, '$1') // every "&" would be read out
    .replaceAll(/[\s\p{C}]+/gu, ' ')
    .trim()

/** A word as the voices can read it; empty when there is nothing to hear. */
export function spokenForm(word: string): string {
  const spoken = plain(word)
  return /[a-z0-9]/i.test(spoken) ? spoken : ''
}

/** What a request wants to hear, or why it can't be said. */
export function readWish(fields: Readonly<Record<string, unknown>>): Wish | string {
  const { text, language = 'en-US', gender, rate = 1 } = fields
  if (typeof text !== 'string' || typeof language !== 'string') return 'The text is missing.'
  if (text.length > longestText) return 'The text is too long.'
  if (!/^en\b/i.test(language)) return `No voice speaks ${language.slice(0, 20)}.`
  const word = spelling.exec(text)?.[1]?.replaceAll(/&\w+;/g, (sign) => signs[sign] ?? sign)
  const spoken = plain(word === undefined ? text : [...word].join(', '))
  if (!/[a-z0-9]/i.test(spoken)) return 'There is nothing to say.'
  const accent = /^en-gb$/i.test(language) ? 'British' : 'American'
  return {
    text: spoken,
    voice: `${accent} ${gender === 'male' ? 'man' : 'woman'}`,
    rate: Math.min(2, Math.max(0.5, Number(rate) || 1)),
  }
}
