import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { baseWordOf, findEnglish, meaningsOf } from './knowledge'
import { readWords } from './tagger'
import { formsOf } from './verbs'

/** What a learner wants to read about. */
export interface StoryWish {
  readonly character: string
  readonly place: string
  /** "friendship", "adventure" or "mystery"; a model takes any. */
  readonly theme: string
  readonly twist: string
  readonly other: string
  readonly length: string
}

export interface Story {
  readonly title: string
  readonly titleZh: string
  readonly sentences: readonly string[]
  /** Empty where the learner's words have no Chinese that we know. */
  readonly translations: readonly string[]
}

interface Plot {
  readonly title: string
  readonly titleZh: string
  readonly level: string
  readonly theme: string
  /** {A hero} is the first mention, {hero} any later one; a capital letter begins a sentence. */
  readonly sentences: readonly { readonly en: string; readonly zh: string }[]
}

const file = join(import.meta.dirname, '../seed/stories.jsonl')
const plots: readonly Plot[] = readFileSync(file, 'utf8')
  .trim()
  .split('\n')
  .map((line) => JSON.parse(line))

const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)
const own = /^(?:my|our|his|her|their|your) /i
const isName = (text: string) => /^[A-Z]/.test(text) && !/^(?:An?|The|My|Two|Three|Some) /.test(text)
/** "The last dinosaur" is the only one, also where nobody has heard of it yet. */
const isOnly = /^the (?:last|first|only|king|queen|emperor|president|\w+est)\b/i
const withoutArticle = (text: string) => text.replace(/^(?:an?|the|my|our|his|her|some|two|three|four|five) /i, '')
const withArticle = (noun: string) =>
  `${/^(?:[aeio](?!ne\b|uro)|u(?!ni|se|su|k)|hour|honest)/i.test(noun) ? 'an' : 'a'} ${noun}`
const preposition = /^(?:in|on|at|under|near|by|behind|next to|inside) /i

/** "Pilot" of "retired pilot who is afraid of birds". */
function mainWord(text: string): string {
  const words = readWords(`the ${text}`).slice(1)
  const end = words.findIndex(
    ({ kind, normal }) => /^(?:ADP|PUNCT|SCONJ|CCONJ|AUX)$/.test(kind) || /^(?:who|that|which)$/.test(normal),
  )
  const phrase = end > 0 ? words.slice(0, end) : words
  return (phrase.findLast(({ kind }) => kind === 'NOUN') ?? phrase.at(-1))?.normal ?? text
}

/** A plot has one hero: of two brothers it follows one. */
const single = (noun: string) => (/s$|men$|children$|people$|mice$/.test(noun) ? baseWordOf(noun) : undefined) ?? noun

/** What is told in the present, as the rest of the story tells it: "she was a spy". */
function inPast(text: string): string {
  const plain = text.replace(/\b(he|she|it|who|that|there)['’]s\b/gi, '$1 is')
  const forms: Readonly<Record<string, string>> = {
    ...{ is: 'was', am: 'was', are: 'were', has: 'had', can: 'could', will: 'would', does: 'did', do: 'did' },
  }
  return readWords(plain).reduce((told, { kind, normal, base }, at, words) => {
    const isTold = kind === 'VERB' && normal !== base && formsOf(base).third === normal
    const isPlural = kind === 'VERB' && normal === base && /^(?:i|we|they)$/.test(words[at - 1]?.normal ?? '')
    const past = kind === 'AUX' || isTold ? forms[normal] : undefined
    const next = past ?? (isTold || isPlural ? formsOf(base).past : undefined)
    return next ? told.replace(new RegExp(`\\b${normal}\\b`, 'i'), next) : told
  }, plain)
}

interface Hero {
  /** Where the story begins, and from then on. */
  readonly first: string
  readonly later: string
  /** "Is afraid of birds". */
  readonly trait?: string
}

function introduce(wish: string): Hero {
  if (isName(wish)) return { first: wish, later: wish }
  const [, described = wish, trait = ''] = /^(.+?),? (?:who|that|which) (.+)$/i.exec(wish) ?? []
  const isTrait = /^(?:VERB|AUX)$/.test(readWords(`he ${trait}`)[1]?.kind ?? '')
  const text = isTrait ? described : wish
  const bare = withoutArticle(text)
  const noun = mainWord(bare)
  const one = single(noun)
  const article = own.exec(text)?.[0].toLowerCase() ?? 'the '
  const isOneOf = one !== noun && /^(?:two|three|four|five) /i.test(text)
  const first = isOneOf
    ? `one of ${text.toLowerCase()}`
    : own.test(text) || isOnly.test(text)
      ? text.charAt(0).toLowerCase() + text.slice(1)
      : withArticle(bare.replace(noun, one))
  return { first, later: article + one, trait: isTrait ? trait : undefined }
}

interface Wish {
  readonly en: string
  readonly zh?: string
}

/** In English and in Chinese. A learner may write either; nothing when there is no English for it. */
function understand(wish: string): Wish | undefined {
  const text = wish.trim().replace(/[.{}]/g, '')
  if (/^(?:i|me|myself|我|我自己)$/i.test(text)) return { en: 'a learner of English', zh: '学英语的人' }
  if (/[a-z]/i.test(text)) {
    const bare = withoutArticle(text)
    return { en: text, zh: [bare, mainWord(bare)].map((word) => meaningsOf(word, 'NOUN')[0]).find(Boolean) }
  }
  const noun = text.replace(/^一[只个条位名头匹座片群对]/, '')
  for (const chinese of [noun, noun.replace(/^.*的/, ''), noun.replace(/^.*的/, '').replace(/^[小大老]/, '')]) {
    const english = chinese && findEnglish(chinese)
    if (english) return { en: english, zh: noun }
  }
  return undefined
}

const wheres = {
  on: /\b(?:moon|island|beach|mountain|hill|roof|ship|boat|train|bus|plane|planet|farm|bridge)$/i,
  at: /\b(?:school|station|airport|university|seaside|bus stop|zoo|home)$/i,
}

/** "In London", "on the moon", "at my school". */
function describePlace(place: string, given: string | undefined): string {
  if (/^home$/i.test(place)) return 'at home'
  const head = isName(place) ? '' : mainWord(withoutArticle(place))
  const at = given?.trim().toLowerCase() ?? (wheres.on.test(head) ? 'on' : wheres.at.test(head) ? 'at' : 'in')
  // There are many small islands, while everybody knows which hospital is meant.
  const isWhole = isName(place) || /^(?:my|our|his|her|this|an? \S+) \S/i.test(place)
  return `${at} ${isWhole ? place : `the ${withoutArticle(place)}`}`
}

/**
 * A plot for this level, and for this theme if there is one that the learner hasn't read yet. Nobody can follow one in which the
 * hero is a girl and meets "the girl".
 */
function choosePlot(level: string, theme: string, told: readonly string[], hero: string): Plot | undefined {
  const timesTold = ({ title }: Plot) => told.filter((one) => one === title).length
  const isOther = (plot: Plot) => (plot.theme === theme ? 0 : 1)
  const isClear = ({ sentences }: Plot) => !sentences.some(({ en }) => en.toLowerCase().includes(hero.toLowerCase()))
  return plots
    .filter((one) => one.level === level && isClear(one))
    .sort((one, other) => timesTold(one) - timesTold(other) || isOther(one) - isOther(other))[0]
}

/**
 * A plot that was written for the level, with what the learner wishes in it. Nothing when the wishes can't be read.
 *
 * @param told are the titles of the stories that the learner has had.
 */
export function tellStory(wish: StoryWish, level: string, told: readonly string[] = []): Story | undefined {
  const wished = understand(wish.character || 'a traveller')
  const place = understand(wish.place.replace(preposition, '') || 'the village')
  if (!wished || !place) return undefined
  const { first, later, trait } = introduce(wished.en)
  const plot = choosePlot(level, wish.theme, told, later)
  if (!plot) return undefined
  const values: Readonly<Record<string, string>> = {
    'a hero': first,
    'A hero': capital(first),
    hero: later,
    Hero: capital(later),
    place: describePlace(place.en, preposition.exec(wish.place)?.[0]),
  }
  const where = wheres.on.test(place.en) && !/farm$/i.test(place.en) ? '上' : '里'
  const inChinese: Readonly<Record<string, string | undefined>> = {
    hero: isName(wished.en) ? wished.en : wished.zh,
    place: place.zh && (isName(place.en) || /[里上]$/.test(place.zh) ? place.zh : place.zh + where),
  }
  /** Beginners read stories in the present. */
  const inTime = (text: string) => (level === 'A1' ? text : inPast(text))
  const translate = (chinese: string) => {
    const names = [...chinese.matchAll(/\{([^}]+)\}/g)].map(([, name = '']) => name)
    return names.every((name) => inChinese[name])
      ? chinese.replace(/\{([^}]+)\}/g, (_, name) => inChinese[name] ?? '')
      : ''
  }
  const lines = plot.sentences.flatMap(({ en, zh }) => [
    [en.replace(/\{([^}]+)\}/g, (_, name) => values[name] ?? ''), translate(zh)] as const,
    ...(trait && /\{a hero\}/i.test(en) ? [[`${capital(inTime(`${later} ${trait}`))}.`, ''] as const] : []),
  ])
  const twist = wish.twist.trim().replace(/[.!]*$/, '')
  if (/[a-z]/i.test(twist)) lines.push([`And do you know the strangest part? ${capital(inTime(twist))}.`, ''])
  return {
    title: plot.title,
    titleZh: plot.titleZh,
    sentences: lines.map(([english]) => english),
    translations: lines.map(([, chinese]) => chinese),
  }
}
