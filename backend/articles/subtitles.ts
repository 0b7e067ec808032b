import { type TimedSentence, timeSentences } from '../language/timing'

// Without limits, a long row of digits would keep the server busy for hours.
const times = /((?:\d{1,4}:)?\d{1,4}:\d{1,2}[.,]\d{1,9})\s*-->\s*((?:\d{1,4}:)?\d{1,4}:\d{1,2}[.,]\d{1,9})/

const toSeconds = (time: string) =>
  time
    .replace(',', '.')
    .split(':')
    .reduce((sum, part) => sum * 60 + Number(part), 0)

export interface Subtitle {
  /** Seconds. */
  readonly start: number
  readonly end: number
  readonly text: string
}

/** Longer sentences are none: machines write subtitles without full stops. */
const mostWords = 50

/**
 * What is heard of a subtitle. Many are written for who hears nothing: "[MUSIC]", "ANNA: Good morning!". Whoever speaks or sings
 * next begins a line.
 */
const readSpeech = (text: string): string =>
  text
    .replace(/\s*(?:\[[^\]]*\]|\([^a-z)]+\))|^\([^)]*\)$/g, '')
    .replace(/\s*[♪♫]+\s*/g, '\n')
    .replace(/(^|[.!?…"”]\s+)(?:[-–—]|>>)\s*(?=\S)/g, '$1\n')
    .replace(/(^|\n|[.!?…"”]\s+)\s*[A-Z][A-Z\d .'-]+:\s+/g, '$1\n')

/** What subtitles say, as sentences; line by line where they have no full stops. */
export function joinSubtitles(subtitles: readonly Subtitle[]): TimedSentence[] {
  const segments = subtitles
    .map((subtitle) => ({ ...subtitle, text: readSpeech(subtitle.text) }))
    .filter(({ text }) => text.trim())
  const text = segments.map((segment) => segment.text).join(' ')
  const isPunctuated = text.split(/[.!?]/).every((sentence) => sentence.split(/\s+/).length <= mostWords)
  return timeSentences({ text: isPunctuated ? text : segments.map((segment) => segment.text).join('\n'), segments })
}

/** What is said in another language meanwhile, for each sentence. A line belongs to the one in which its middle lies. */
export function matchSubtitles(sentences: readonly TimedSentence[], lines: readonly Subtitle[]): readonly string[] {
  const texts = sentences.map(() => '')
  for (const { start, end, text } of lines) {
    const next = sentences.findIndex((sentence) => sentence.start > (start + end) / 2)
    const index = Math.max(0, (next < 0 ? sentences.length : next) - 1)
    texts[index] += text
  }
  return texts
}

/** Many show the Chinese below the English. A word of it may stand in an English line, too. */
function isInChinese(line: string): boolean {
  const count = (letters: RegExp) => line.match(letters)?.length ?? 0
  return count(/\p{Script=Han}/gu) > count(/[a-z]+/gi)
}

/** Before what another one says. */
const chineseDash = /(^|[。！？…”]\s*)[-–—]\s*/g

const entities: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ' }

const readLine = (line: string) =>
  line
    .replace(/<[^<>]*>|\{[^{}]*\}/g, '')
    .replace(/&(amp|lt|gt|quot|#39|nbsp);/g, (_, name: string) => entities[name] ?? '')
    .trim()

/** Machines that write along show each line again while the next one grows below it, with a time before each word. */
const timedWord = /<\d+:\d\d:\d\d\.\d+>/

/** What subtitles (SRT or WebVTT) show in each language. Those that can't be read show nothing. */
export function readSubtitles(text: string): { english: readonly Subtitle[]; chinese: readonly Subtitle[] } {
  const english: Subtitle[] = []
  const chinese: Subtitle[] = []
  const lines = text.split(/\r?\n/)
  const isRolling = timedWord.test(text)
  let before: readonly string[] = []
  for (const [at, line] of lines.entries()) {
    const [, start = '', end = ''] = times.exec(line) ?? []
    if (!start) continue
    const time = { start: toSeconds(start), end: toSeconds(end) }
    const first = at + (/^\s+$/.test(lines[at + 1] ?? '') ? 2 : 1) // the upper one of two lines may be a space
    let next = first
    while (lines[next]?.trim() && !times.test(lines[next] ?? '')) next++
    const shown = lines.slice(first, next).map(readLine)
    const said = isRolling ? shown.filter((line) => !before.includes(line)) : shown
    before = shown
    const translation = said.filter(isInChinese).join('').replace(chineseDash, '$1')
    const original = said.filter((line) => line && !isInChinese(line)).join(' ')
    if (original) english.push({ ...time, text: original })
    if (translation) chinese.push({ ...time, text: translation })
  }
  // A few lines only name who has made them, and would take the place of a translation.
  return { english, chinese: chinese.length * 2 < english.length ? [] : chinese }
}
