import { type Candidate, candidatesFor } from './cedict.ts'
import { type PartOfSpeech, type Sense, sensesOf } from './wordnet.ts'

interface Group {
  partOfSpeech: Candidate['partOfSpeech']
  words: string[]
}

/** Colour, realise, centre, defence, facilities: the Chinese dictionary has them in another spelling. */
const spellings: [RegExp, string][] = [
  [/our/, 'or'],
  [/is(e|ing|ation)$/, 'iz$1'],
  [/re$/, 'er'],
  [/ence$/, 'ense'],
  [/$/, 's'],
  [/y$/, 'ies'],
]
const adverbs: [RegExp, string][] = [
  [/ily$/, 'y'],
  [/ically$/, 'ic'],
  [/ly$/, 'le'],
  [/ly$/, ''],
]

/** All words that the rules make of a word, without those whose rule doesn't fit it. */
const changed = (word: string, rules: [RegExp, string][]) =>
  rules.filter(([from]) => from.test(word)).map(([from, to]) => word.replace(from, to))

function ownGroups(word: string): Group[] {
  // One character for several English words is a literary word.
  const all = candidatesFor(word).filter(({ chinese }) => chinese.length > 1 || !word.includes(' '))
  if (!all.length) return []
  const senses = sensesOf(word)
  // A quake isn't the game Quake.
  const common = senses[0]?.name === word ? all.filter(({ text }) => !/^[A-Z]/.test(text)) : []
  const found = common.length ? common : all
  const known = new Set<Candidate['partOfSpeech']>(senses.map((sense) => sense.partOfSpeech))
  const near = new Set(senses.flatMap((sense) => sense.synonyms).map((synonym) => synonym.toLowerCase()))
  const ranked = found
    .map((candidate) => {
      const shared = candidate.glosses.filter((gloss) => near.has(gloss.replace(/^to /, ''))).length
      return { ...candidate, score: candidate.score + 0.3 * Math.min(3, shared) }
    })
    .sort((a, b) => b.score - a.score)
  const usual = ranked.find((candidate) => candidate.partOfSpeech)?.partOfSpeech ?? ''
  const lowest = (ranked[0]?.score ?? 0) - 2.5
  const seen = new Set<string>()
  const groups = new Map<Candidate['partOfSpeech'], string[]>()
  for (const { chinese, partOfSpeech, score } of ranked) {
    if (seen.has(chinese) || score < lowest) continue
    seen.add(chinese)
    const fits = known.has(partOfSpeech) || !known.size
    const part = fits ? partOfSpeech || usual : ([...known].find((other) => other !== 'v') ?? 'v')
    const words = groups.get(part)
    if (!words) groups.set(part, [chinese])
    else if (words.length < 3) words.push(chinese)
  }
  return [...groups].map(([partOfSpeech, words]) => ({ partOfSpeech, words }))
}

const wordsFor = (word: string, partOfSpeech: PartOfSpeech) =>
  ownGroups(word).find((group) => group.partOfSpeech === partOfSpeech)?.words

function adverbGroups(word: string): Group[] {
  for (const adjective of changed(word, adverbs)) {
    const words = wordsFor(adjective, 'adj')
    if (words) return [{ partOfSpeech: 'adv', words: words.map((chinese) => chinese.replace(/的?$/, '地')) }]
  }
  return []
}

/** A smuggler is one who smuggles: 走私者. A bouncer isn't: that is a rare sense of "bounce". */
function doerGroups(sense: Sense): Group[] {
  if (!sense.isPerson) return []
  for (const verb of sense.verbs) {
    const [usual] = sensesOf(verb.word).filter((other) => other.partOfSpeech === 'v')
    const chinese = usual?.definition === verb.definition && wordsFor(verb.word, 'v')?.find((text) => text.length === 2)
    if (chinese) return [{ partOfSpeech: 'n', words: [`${chinese}者`] }]
  }
  return []
}

/** An attorney is a lawyer. A synonym mostly used in another sense would bring the wrong word. */
function synonymGroups(sense: Sense): Group[] {
  for (const synonym of sense.synonyms) {
    const [usual, next] = sensesOf(synonym.toLowerCase())
    const isClear = !next || (usual && usual.uses > next.uses)
    if (!isClear || usual?.definition !== sense.definition || usual.name !== synonym.toLowerCase()) continue
    const words = wordsFor(synonym, sense.partOfSpeech)
    if (words) return [{ partOfSpeech: sense.partOfSpeech, words: words.slice(0, 1) }]
  }
  return []
}

function findGroups(word: string): Group[] {
  for (const spelling of [word, ...changed(word, spellings)]) {
    const groups = ownGroups(spelling)
    if (groups.length) return groups
  }
  const adverb = adverbGroups(word)
  const [sense] = sensesOf(word)
  if (adverb.length || !sense || sense.name !== word) return adverb
  const doer = doerGroups(sense)
  return doer.length ? doer : synonymGroups(sense)
}

/** The Chinese definition of an English word from open data, the most usual meaning first; empty when unknown. */
export const chineseFor = (word: string) =>
  findGroups(word)
    .slice(0, 3)
    .map(({ partOfSpeech, words }) => `${partOfSpeech && `${partOfSpeech}. `}${words.join('；')}`)
    .join('\n')
