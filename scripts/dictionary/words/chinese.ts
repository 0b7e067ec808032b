import { type OpenEntry, openEntries } from './ecdict.ts'
import { usualNames } from './frequencies.ts'
import { handWritten } from './handWritten.ts'
import { MapOfLists } from './MapOfLists.ts'
import { type Group, isName, readTranslations } from './readTranslations.ts'
import { sensesOf } from './wordnet.ts'

export const isTranslated = (word: string) => openEntries(word).some(({ chinese }) => chinese.length)

/** Whether it is a word of the language, and no name, abbreviation, symbol or form. */
export const isOrdinary = (word: string) =>
  /^[a-z]{3,}(-[a-z]+)*$/.test(word) &&
  !usualNames.has(word) &&
  openEntries(word).some(({ name, chinese }) => {
    const isPast = /(ed|ing)$/.test(word) && chinese.some((line) => /^v/.test(line))
    return name === word && !isPast && !chinese.some((line) => isName.test(line))
  })

const known = new Map<OpenEntry, Group[]>()

function findGroups(word: string, name: string): Group[] {
  const entries = openEntries(word)
  const own = entries.find((entry) => entry.name === name) ?? entries[0]
  if (!own) return []
  const groups = known.get(own) ?? readTranslations(own)
  known.set(own, groups)
  return groups
}

/** How many synonyms have the same translation: the most usual sense counts most. */
function findSupport(word: string) {
  const support = new Map<string, number>()
  for (const [at, sense] of sensesOf(word).slice(0, 4).entries())
    for (const synonym of sense.synonyms)
      for (const chinese of new Set(findGroups(synonym.toLowerCase(), synonym).flatMap(({ words }) => words)))
        support.set(chinese, (support.get(chinese) ?? 0) + 1 / (at + 1))
  return support
}

/** With these the names of foreigners are written. */
const nameCharacters = new Set(
  '斯尔德特克拉里利阿罗西布格尼安卡恩雷迪莉亚维伊蒂奥娜艾埃科弗森伦莱纳姆伯顿米巴丽马达洛琳妮夫普多玛塔贝威哈曼比兰杰林勒诺凯吉丝塞菲' +
    '内莎鲁蒙希梅基文萨金瓦奇娅默乔韦莫加帕劳赫霍温托沃康费麦苏佩海桑约皮登兹福坦索南波瑟汉瑞丹逊迈肯芬因卢爱思黛丁欧博朗戴戈珀朱詹史华' +
    '历茨查盖库杜耶考古谢廷切道什施齐鲍泽泰辛厄尤法贾雅翰',
)

/** "Parker" is no 停放车辆的人 where it is somebody's name. */
function isPersonName(chinese: string) {
  const characters = [...chinese.replaceAll(/（[^）]*）/g, '')]
  const foreign = characters.filter((character) => nameCharacters.has(character) || character === '·')
  return isName.test(chinese) || foreign.length >= Math.max(2, characters.length - 1)
}

const core = (chinese: string) => chinese.replaceAll(/（[^）]*）|[的地使]/g, '')

/** At most three that differ: 熊猫 and 大熊猫 say the same. */
function choose(words: string[], support: ReadonlyMap<string, number>) {
  const score = new Map(
    words.map((word, at) => [word, (support.get(word) ?? 0) - 0.4 * at - 0.1 * Math.max(0, word.length - 8)]),
  )
  const chosen: string[] = []
  for (const word of [...score.keys()].sort((a, b) => (score.get(b) ?? 0) - (score.get(a) ?? 0))) {
    const isNew = !chosen.some((other) => core(other).includes(core(word)) || core(word).includes(core(other)))
    if (isNew && chosen.length < 3) chosen.push(word)
  }
  return chosen
}

/** Both "colour" and "color", "realise" and "realize" become the same. */
const withoutAccent = (word: string) =>
  word
    .replace(/([iy])s(?=e|ing|ation|able)/, '$1z')
    .replaceAll(/our/g, 'or')
    .replaceAll(/[ao]e/g, 'e')
    .replaceAll('ould', 'old')
    .replaceAll('ll', 'l')
    .replace(/re$/, 'er')
    .replace(/ence$/, 'ense')

/** "Realize" for "realise", if possible one that somebody has written. */
function findOtherSpelling(word: string) {
  const spellings = [...sensesOf(word).flatMap(({ synonyms }) => synonyms), word.replace(/is(?=e|ing|ation)/, 'iz')]
  const others = spellings.filter((other) => other !== word && withoutAccent(other) === withoutAccent(word))
  return others.find((other) => handWritten.get(other)?.word === other) ?? others[0] ?? ''
}

/** What somebody has written for the adjective, else what the open dictionary has. */
function findAdjective(word: string): string[] {
  const [, written] = /^adj\. (.+)$/m.exec(handWritten.get(word)?.zh ?? '') ?? []
  if (written) return written.split('；')
  return findGroups(word, word).flatMap(({ partOfSpeech, words }) => (/^(adj)?$/.test(partOfSpeech) ? words : []))
}

const adjectiveEndings: [adverb: RegExp, adjective: string][] = [
  [/ily$/, 'y'],
  [/ically$/, 'ic'],
  [/ly$/, ''],
  [/ly$/, 'le'],
]

/** "Thinly" is 薄地, as "thin" is 薄的. */
function findAdverb(word: string): Group[] {
  for (const [adverb, adjective] of adjectiveEndings) {
    const words = adverb.test(word) ? findAdjective(word.replace(adverb, adjective)) : []
    const adverbs = words
      .filter((chinese) => chinese.endsWith('的'))
      .map((chinese) => chinese.replace(/上的$/, '上').replace(/的$/, '地'))
    if (adverbs.length) return [{ partOfSpeech: 'adv', words: adverbs }]
  }
  return []
}

/** The open dictionary has 薄 for "thinly". */
function findOwnOrRelated(word: string, name: string): Group[] {
  const own = findGroups(word, name)
  const senses = sensesOf(word)
  const isAdverb = (senses.length ? senses : own).some(({ partOfSpeech }) => partOfSpeech === 'adv') || !own.length
  const saysHow = own.some(({ words }) => words.some((chinese) => /([地上说]|方面|方式)$/.test(chinese)))
  const adverb = isAdverb && !saysHow ? findAdverb(word) : []
  if (adverb.length) return adverb
  const other = findOtherSpelling(word)
  return own.length ? own : findGroups(other, other)
}

/** For "neurologic" the open dictionary has 神经病学 only. */
function inflect(word: string, partOfSpeech: string, chinese: string) {
  if (partOfSpeech === 'adv') return chinese.replace(/的$/, '地')
  const isLong = /^[a-z]+(ic|al|ive|ory|ary)$|^(?!.*(hundred|thousand|-\w+th$))[a-z]+-[a-z]+(-[a-z]+)*$/.test(word)
  const lacksEnding =
    partOfSpeech === 'adj' && isLong && /[^的…）]$/.test(chinese) && !/^第?[一二三四五六七八九十百]+$/.test(chinese)
  return lacksEnding ? `${chinese}的` : chinese
}

/** The Chinese definition of an English word from open data, the most usual meaning first; empty when unknown. */
export function chineseFor(word: string, name: string): string {
  const written = handWritten.get(findOtherSpelling(word))?.zh
  if (written) return written
  const senses = sensesOf(word).filter((sense) => sense.name === name)
  const usesAs = (part: string) =>
    senses.reduce((sum, { partOfSpeech, uses }) => sum + (partOfSpeech === part ? uses + 0.1 : 0), 0)
  const usual = senses[0]?.partOfSpeech ?? (/ly$/.test(word) ? 'adv' : 'n')
  // ECDICT writes common nouns small.
  const isPerson = senses[0]?.isPerson && !openEntries(word).some((entry) => entry.name === name)
  const groups = new MapOfLists<string, string>()
  for (const { partOfSpeech, words } of findOwnOrRelated(word, name))
    for (const chinese of words) {
      if (isPerson && !isPersonName(chinese)) continue
      const part = partOfSpeech || (!senses.length && /的$/.test(chinese) ? 'adj' : usual)
      groups.add(part, inflect(word, part, chinese))
    }
  const support = findSupport(word)
  return [...groups]
    .sort(([a], [b]) => usesAs(b) - usesAs(a))
    .slice(0, 3)
    .map(([part, words]) => `${part}. ${choose(words, support).join('；')}`)
    .join('\n')
}
