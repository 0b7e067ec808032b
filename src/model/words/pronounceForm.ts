import type { DictionaryEntry } from './DictionaryEntry'

/** Written like any other form, and spoken otherwise. */
const odd = /^(says|does|houses|mouths|baths|paths|youths|oaths)$/i

/** As the last sound of the word wants it. */
const endings: Readonly<Record<string, (word: string) => string>> = {
  s: (word) => (/[szʃʒ]$/.test(word) ? 'ɪz' : /[ptkfθ]$/.test(word) ? 's' : 'z'),
  ed: (word) => (/[td]$/.test(word) ? 'ɪd' : /[pkfθsʃ]$/.test(word) ? 't' : 'd'),
  ing: () => 'ɪŋ',
}

/** How a word's regular form is pronounced, British and American; nothing for "went", whose sounds don't follow from "go". */
export function pronounceForm(
  form: string,
  { word, phonetic }: Pick<DictionaryEntry, 'word' | 'phonetic'>,
): readonly string[] {
  const text = form.toLowerCase()
  const base = word.toLowerCase()
  const isOwner = text === `${base}'s`
  const [, stem = '', ending = ''] = isOwner ? [text, base, 's'] : (/^(.+?)(e?s|ed|ing)$/.exec(text) ?? [])
  // "tries", "dying", "stopped", "panicked"
  const stems = [
    base,
    base.replace(/e$/, ''),
    base.replace(/y$/, 'i'),
    base.replace(/ie$/, 'y'),
    base + base.at(-1),
    `${base}k`,
  ]
  const addEnding = endings[ending.replace('es', 's')]
  if (!addEnding || !stems.includes(stem) || (odd.test(text) && !isOwner)) return []
  const american = phonetic[1]
  return phonetic.map((sounds) => {
    // The British say the r of "answer" only before a vowel.
    const link = ending === 'ing' && american?.endsWith('r') && !sounds.endsWith('r') ? 'r' : ''
    return sounds + link + addEnding(sounds)
  })
}
