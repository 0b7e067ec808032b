const letters = [...'abcdefghijklmnopqrstuvwxyz']

/** What somebody may have meant who typed this: one letter too many, too few, wrong or in its neighbour's place. */
export function spellingsNear(text: string): string[] {
  const word = text.toLowerCase()
  const near = new Set<string>()
  for (let at = 0; at <= word.length; at++) {
    const [start, letter, next, rest] = [word.slice(0, at), word[at] ?? '', word[at + 1] ?? '', word.slice(at + 2)]
    near.add(start + next + rest)
    near.add(start + next + letter + rest)
    for (const other of letters) {
      near.add(start + other + next + rest)
      near.add(start + other + word.slice(at))
    }
  }
  // "Tommorow" has its double letter in the wrong place.
  const single = word.replaceAll(/(.)\1/g, '$1')
  for (let at = 1; at <= single.length; at++) near.add(single.slice(0, at) + single.slice(at - 1))
  near.delete(word)
  return [...near]
}
