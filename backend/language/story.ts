import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import nlp from 'compromise'
import { chineseOf, findEnglish } from './knowledge'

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
const isName = (text: string) => /^[A-Z]/.test(text) && !/^(?:An?|The|My) /.test(text)
const withoutArticle = (text: string) => text.replace(/^(?:an?|the|my) /i, '')
const preposition = /^(?:in|on|at|under|near|by|behind|next to|inside) /i

/** "cat" of "brave little cat". */
const mainWord = (text: string) => nlp(text).nouns().last().text('normal').split(' ').at(-1) || text

/** In English and in Chinese. A learner may write either; nothing when there is no English for it. */
function understand(wish: string): { en: string; zh?: string } | undefined {
  const text = wish.trim().replace(/[.{}]/g, '')
  const bare = withoutArticle(text)
  if (/[a-z]/i.test(text)) return { en: text, zh: isName(text) ? text : (chineseOf(bare) ?? chineseOf(mainWord(bare))) }
  const english = findEnglish(text)
  return english ? { en: english, zh: text } : undefined
}

/** A plot that was written for the level, with what the learner wishes in it. Nothing when the wishes can't be read. */
export function tellStory(wish: StoryWish, level: string): Story | undefined {
  const hero = understand(wish.character || 'a traveller')
  const place = understand(wish.place.replace(preposition, '') || 'a small village')
  const fitting = plots.filter((one) => one.level === level)
  const plot = fitting.find(({ theme }) => theme === wish.theme) ?? fitting[0]
  if (!hero || !place || !plot) return undefined
  const bare = withoutArticle(hero.en)
  const later = isName(hero.en) ? hero.en : `the ${mainWord(bare)}`
  const first = isName(hero.en) ? `someone called ${hero.en}` : `${/^[aeio]/i.test(bare) ? 'an' : 'a'} ${bare}`
  const at = preposition.exec(wish.place)?.[0].toLowerCase() ?? 'in '
  const values: Readonly<Record<string, string>> = {
    'a hero': first,
    'A hero': capital(first),
    hero: later,
    Hero: capital(later),
    place: at + (/^(?:an?|the|my) /i.test(place.en) || isName(place.en) ? place.en : `the ${place.en}`),
  }
  const inChinese: Readonly<Record<string, string | undefined>> = {
    hero: hero.zh,
    place: place.zh && (isName(place.en) ? place.zh : `${place.zh}里`),
  }
  const twist = wish.twist.trim().replace(/[.!]*$/, '')
  const sentences = plot.sentences.map(({ en }) => en.replace(/\{([^}]+)\}/g, (_, name) => values[name] ?? ''))
  const translations = plot.sentences.map(({ zh }) => {
    const names = [...zh.matchAll(/\{([^}]+)\}/g)].map(([, name = '']) => name)
    return names.every((name) => inChinese[name]) ? zh.replace(/\{([^}]+)\}/g, (_, name) => inChinese[name] ?? '') : ''
  })
  return {
    title: plot.title,
    titleZh: plot.titleZh,
    sentences: /[a-z]/i.test(twist)
      ? [...sentences, `And do you know the strangest part? ${capital(twist)}.`]
      : sentences,
    translations,
  }
}
