import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { baseWordOf, findEnglish, meaningsOf } from './knowledge'
import { readWords } from './tagger'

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
const isName = (text: string) => /^[A-Z]/.test(text) && !/^(?:An?|The|My|Two|Three|Some) /.test(text)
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
function single(text: string, noun: string): string {
  const one = baseWordOf(noun)
  return one && one !== noun && /s$|men$|children$|people$|mice$/.test(noun) ? text.replace(noun, one) : text
}

interface Wish {
  readonly en: string
  readonly zh?: string
}

/** In English and in Chinese. A learner may write either; nothing when there is no English for it. */
function understand(wish: string): Wish | undefined {
  const text = wish.trim().replace(/[.{}]/g, '')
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
  const isOwn = /^(?:my|our|his|her|this) /i.test(place)
  return `${at} ${isOwn || isName(place) ? place : `the ${withoutArticle(place)}`}`
}

/** A plot for this level, and for this theme if there is one that the learner hasn't read yet. */
function choosePlot(level: string, theme: string, told: readonly string[]): Plot | undefined {
  const timesTold = ({ title }: Plot) => told.filter((one) => one === title).length
  const isOther = (plot: Plot) => (plot.theme === theme ? 0 : 1)
  return plots
    .filter((one) => one.level === level)
    .sort((one, other) => timesTold(one) - timesTold(other) || isOther(one) - isOther(other))[0]
}

/**
 * A plot that was written for the level, with what the learner wishes in it. Nothing when the wishes can't be read.
 *
 * @param told are the titles of the stories that the learner has had.
 */
export function tellStory(wish: StoryWish, level: string, told: readonly string[] = []): Story | undefined {
  const hero = understand(wish.character || 'a traveller')
  const place = understand(wish.place.replace(preposition, '') || 'the village')
  const plot = choosePlot(level, wish.theme, told)
  if (!hero || !place || !plot) return undefined
  const noun = mainWord(withoutArticle(hero.en))
  const bare = single(withoutArticle(hero.en), noun)
  const later = isName(hero.en) ? hero.en : `the ${single(noun, noun)}`
  const first = isName(hero.en) ? `someone called ${hero.en}` : withArticle(bare)
  const values: Readonly<Record<string, string>> = {
    'a hero': first,
    'A hero': capital(first),
    hero: later,
    Hero: capital(later),
    place: describePlace(place.en, preposition.exec(wish.place)?.[0]),
  }
  const where = wheres.on.test(place.en) && !/farm$/i.test(place.en) ? '上' : '里'
  const inChinese: Readonly<Record<string, string | undefined>> = {
    hero: isName(hero.en) ? hero.en : hero.zh,
    place: place.zh && (isName(place.en) || /[里上]$/.test(place.zh) ? place.zh : place.zh + where),
  }
  const isDescribed = / (?:who|that|which) /.test(first)
  const tell = (english: string) => {
    const text = english.replace(/\{([^}]+)\}/g, (_, name) => values[name] ?? '')
    return isDescribed ? text.replace(`${capital(first)} who`, `${capital(first)} and who`) : text
  }
  const twist = wish.twist.trim().replace(/[.!]*$/, '')
  const translations = plot.sentences.map(({ zh }) => {
    const names = [...zh.matchAll(/\{([^}]+)\}/g)].map(([, name = '']) => name)
    return names.every((name) => inChinese[name]) ? zh.replace(/\{([^}]+)\}/g, (_, name) => inChinese[name] ?? '') : ''
  })
  return {
    title: plot.title,
    titleZh: plot.titleZh,
    sentences: [
      ...plot.sentences.map(({ en }) => tell(en)),
      ...(/[a-z]/i.test(twist) ? [`And do you know the strangest part? ${capital(twist)}.`] : []),
    ],
    translations,
  }
}
