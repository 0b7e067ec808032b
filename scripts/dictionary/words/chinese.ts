import { openEntries } from './ecdict.ts'
import { usualNames } from './frequencies.ts'
import { MapOfLists } from './MapOfLists.ts'
import { type Group, isName, isOnline, readTranslations } from './readTranslations.ts'
import { sensesOf } from './wordnet.ts'

/** Whether somebody has translated it, and not just a machine. */
export const isTranslated = (word: string) => openEntries(word).some(({ chinese }) => !chinese.every(isOnline))

/** Whether it is a word of the language, and no name, abbreviation, symbol or form. */
export const isOrdinary = (word: string) =>
  /^[a-z]{3,}(-[a-z]+)*$/.test(word) &&
  !usualNames.has(word) &&
  openEntries(word).some(({ name, chinese }) => {
    const isPast = /(ed|ing)$/.test(word) && chinese.some((line) => /^v/.test(line))
    return name === word && !isPast && !chinese.some((line) => isName.test(line) || isOnline(line))
  })

function findGroups(word: string, name: string): Group[] {
  const entries = openEntries(word)
  const own = entries.find((entry) => entry.name === name) ?? entries[0]
  return own ? readTranslations(own) : []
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

/** Words for which the open dictionary only names another spelling, or the adjective. */
const relatives: [RegExp, string, string][] = [
  [/is(e|ed|er|ing|ation)$/, 'iz$1', ''],
  [/ily$/, 'y', 'adj'],
  [/ically$/, 'ic', 'adj'],
  [/ly$/, 'le', 'adj'],
  [/ly$/, '', 'adj'],
]

function findOwnOrRelated(word: string, name: string): Group[] {
  const own = findGroups(word, name)
  if (own.length) return own
  for (const [from, to, part] of relatives) {
    if (!from.test(word)) continue
    const groups = findGroups(word.replace(from, to), word.replace(from, to))
    const found = part ? groups.filter(({ partOfSpeech }) => partOfSpeech === part) : groups
    if (found.length) return part ? found.map(({ words }) => ({ partOfSpeech: 'adv', words })) : found
  }
  return []
}

/** The Chinese definition of an English word from open data, the most usual meaning first; empty when unknown. */
export function chineseFor(word: string, name: string): string {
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
      groups.add(part, part === 'adv' ? chinese.replace(/的$/, '地') : chinese)
    }
  const support = findSupport(word)
  return [...groups]
    .sort(([a], [b]) => usesAs(b) - usesAs(a))
    .slice(0, 3)
    .map(([part, words]) => `${part}. ${choose(words, support).join('；')}`)
    .join('\n')
}
