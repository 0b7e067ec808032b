import { setImmediate as turn } from 'node:timers/promises'
import { createMp3Encoder } from 'wasm-media-encoders'
import { serveThread } from '../Thread'
import { fliteWithPhones, sampleRate } from './flite'
import { spokenForm } from './readWish'
import { type Voice, voices } from './voices'
import { findWordTimes, type Span } from './wordTimes'

export interface Narration {
  readonly mp3: Uint8Array
  /** Seconds. */
  readonly duration: number
  /** When each word of each sentence is heard. */
  readonly times: readonly (readonly Span[])[]
}

/** After a paragraph. The voices pause between sentences by themselves. */
const paragraphPause = 0.4
/** Said at once: time and room for finding the words grow with the square of the length. */
const mostAtOnce = { words: 40, letters: 400 }
/** Nobody wants to hear a longer one, such as an address. */
const longestWord = 100
/** Players start an MP3 by so many samples late, as its encoder wrote no note of its delay. */
const encoderDelay = 1105

/** How many of the words from there on are said at once. */
function countNext(words: readonly string[], first: number): number {
  let count = 0
  for (let letters = 0; count < mostAtOnce.words && letters < mostAtOnce.letters; count++)
    letters += words[first + count]?.length ?? 0
  return count
}

/** Speaks the words one after another; words without a letter are heard with the one before. */
function speakWords(words: readonly string[], { name, size, pitch, tempo = 1 }: Voice) {
  const spoken = words.map((word) => (word.length > longestWord ? '' : spokenForm(word)))
  const audible = spoken.flatMap((text, index) => (text ? { text, index } : []))
  if (audible.length === 0)
    return { samples: new Float32Array(0), spans: words.map((): Span => ({ start: 0, end: 0 })) }
  const texts = audible.map(({ text }) => text)
  const options = pitch ? ['--setf', `int_f0_target_mean=${pitch / size}`] : []
  const stretch = `duration_stretch=${size / tempo}`
  const { samples, phones } = fliteWithPhones('-voice', name, '--setf', stretch, ...options, '-t', texts.join(' '))
  const found = findWordTimes(phones, texts)
  let last: Span = { start: 0, end: 0 }
  const spans = words.map((_, index): Span => {
    const at = audible.findIndex((word) => word.index === index)
    const span = found[at]
    // Played faster than it was made, a voice sounds smaller.
    last = span ? { start: span.start / size, end: span.end / size } : { start: last.end, end: last.end }
    return last
  })
  return { samples, spans }
}

/** What has to be said within a shorter time is said faster, but never more than so. */
const fastest = 1.7

/**
 * A text as one sound. Each sentence is the list of its words; an empty one stands between paragraphs.
 *
 * @param marks when each sentence shall begin, in seconds; one after the other when absent.
 */
export async function narrate(
  sentences: readonly (readonly string[])[],
  voice: keyof typeof voices,
  marks?: readonly number[],
): Promise<Narration> {
  const speaker: Voice = voices[voice]
  const rate = sampleRate * speaker.size
  const encoder = await createMp3Encoder()
  encoder.configure({ channels: 1, sampleRate: rate, outputSampleRate: sampleRate, bitrate: 48 })
  const pieces: Uint8Array[] = []
  const times: Span[][] = []
  let sampleCount = 0
  let delay = Math.round(encoderDelay * speaker.size) // the voices begin with more silence than that
  const add = (samples: Float32Array) => {
    const heard = samples.subarray(delay)
    delay -= samples.length - heard.length
    pieces.push(encoder.encode([heard]).slice())
    sampleCount += samples.length
  }
  for (const [index, words] of sentences.entries()) {
    const spans: Span[] = []
    const silence = Math.round((marks?.[index] ?? 0) * rate) - sampleCount
    if (silence > 0) add(new Float32Array(silence))
    const roomSeconds = Math.max(0, (marks?.[index + 1] ?? Number.POSITIVE_INFINITY) - sampleCount / rate)
    for (let first = 0, count = 0; first < words.length; first += count) {
      const begin = sampleCount / rate
      count = countNext(words, first)
      const said = words.slice(first, first + count)
      let spoken = speakWords(said, speaker)
      const haste = (spoken.samples.length / rate / roomSeconds) * (words.length / said.length)
      if (haste > 1) {
        const tempo = (speaker.tempo ?? 1) * Math.min(fastest, haste)
        spoken = speakWords(said, { ...speaker, tempo })
      }
      spans.push(...spoken.spans.map(({ start, end }) => ({ start: begin + start, end: begin + end })))
      add(spoken.samples)
      await turn() // others who wait get theirs
    }
    if (words.length === 0) add(new Float32Array(Math.round(paragraphPause * rate)))
    times.push(spans)
  }
  pieces.push(encoder.finalize().slice())
  return { mp3: Buffer.concat(pieces), duration: sampleCount / rate, times }
}

export const tools = { narrate }
serveThread(tools)
