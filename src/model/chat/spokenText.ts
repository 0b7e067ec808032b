const signs: readonly [RegExp, string][] = [
  [/```[^\n]*\n?([\s\S]*?)```/g, '$1'],
  [/\[([^\]]*)\]\([^)]*\)/g, '$1'],
  [/`([^`]*)`/g, '$1'],
  [/^#{1,6}\s+/gm, ''],
  [/^>\s*/gm, ''],
  [/^[-*]\s+/gm, ''],
  [/^\d+\.\s+/gm, ''],
  [/\*\*([^*]*)\*\*/g, '$1'],
  [/__([^_]*)__/g, '$1'],
  [/\*([^*]*)\*/g, '$1'],
  [/_([^_]*)_/g, '$1'],
  [/~~([^~]*)~~/g, '$1'],
  [/[\u{1F300}-\u{1FAFF}\u2600-\u27BF]|[\uFE00-\uFE0F]|\u200D/gu, ''],
  [/[✓✗▸▪◆★☆→←⇒]/g, ''],
  [/\s+/g, ' '],
]

/**
 * A text without what its links lead to, which holds sentences, too: this comes before the cutting into sentences.
 * What stands before a link stays the same while the text grows.
 */
export const withoutAddresses = (text: string): string =>
  text.replace(/\[([^\][\n]*)\]\([^)\s]*\)/g, '$1').replace(/(?:https?:|www\.)[^\s\p{Script=Han}]*/gu, '')

/** A Markdown text as it is read aloud: without its marks and pictures. */
export const toSpokenText = (text: string): string =>
  text.trim() ? signs.reduce((result, [sign, rest]) => result.replace(sign, rest), text).trim() : text

const abbreviation = /(?:^|\s)(?:mr|mrs|ms|dr|prof|sr|jr|st|vs|etc|e\.g|i\.e|[a-z])\s*$/i

function endsSentence(text: string, at: number): boolean {
  const sign = text.charAt(at)
  if (/[\n。！？]/.test(sign)) return true
  const next = text.charAt(at + 1)
  if (!/[.!?;:]/.test(sign) || next.trim()) return false
  if (sign !== '.') return true
  const before = text.slice(0, at)
  const isNumber = /(?:^|\n)\s*\d+$/.test(before) || (!next && /\d$/.test(before)) // of a list, or one that goes on: "3.50"
  return !isNumber && !abbreviation.test(before)
}

/** Cuts off the sentences that are complete; what is left may still become one. */
export function takeSentences(text: string, isFinal: boolean): { sentences: readonly string[]; remainder: string } {
  const sentences: string[] = []
  let start = 0
  const cut = (end: number) => {
    const sentence = text.slice(start, end).trim()
    if (sentence) sentences.push(sentence)
    start = end
  }
  for (let at = 0; at < text.length; at++) if (endsSentence(text, at)) cut(at + 1)
  if (isFinal) cut(text.length)
  return { sentences, remainder: text.slice(start) }
}
