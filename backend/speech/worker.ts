import { setImmediate as turn } from 'node:timers/promises'
import { parentPort } from 'node:worker_threads'
import { createMp3Encoder } from 'wasm-media-encoders'
import { flite, sampleRate } from './flite'
import { type Voice, voices } from './voices'

export interface Job {
  readonly text: string
  readonly voice: keyof typeof voices
  /** 1 is normal. */
  readonly rate: number
  /** Takes the MP3 as it comes. */
  readonly writable: WritableStream<Uint8Array>
}

/** Each piece takes a moment in which nobody else is served: up to its last sentence, else its last word. */
const pieces = /.{1,200}[.!?](?=\s|$)|.{1,200}(?=\s|$)|.{1,200}/gsu

/** The voices take a breath of a fifth of a second, for which nobody who taps a word wants to wait. */
function withoutBreath(samples: Float32Array): Float32Array {
  const firstSound = samples.findIndex((sample) => Math.abs(sample) > 0.01)
  return samples.subarray(Math.max(0, firstSound - sampleRate * 0.03)) // soft consonants begin before
}

async function speak({ text, voice, rate, writable }: Job) {
  const { name, size, pitch, tempo = 1 }: Voice = voices[voice]
  const options = pitch ? ['--setf', `int_f0_target_mean=${pitch / size}`] : []
  const writer = writable.getWriter()
  try {
    const encoder = await createMp3Encoder()
    encoder.configure({ channels: 1, sampleRate: sampleRate * size, outputSampleRate: sampleRate, bitrate: 48 })
    for (const { 0: piece, index } of text.matchAll(pieces)) {
      const stretch = `duration_stretch=${size / (rate * tempo)}`
      const samples = flite('-voice', name, '--setf', stretch, ...options, '-t', piece)
      await writer.write(encoder.encode([index === 0 ? withoutBreath(samples) : samples]).slice())
      await turn() // others who wait get their turn
    }
    await writer.write(encoder.finalize().slice())
    await writer.close()
  } catch (error) {
    await writer.abort(error).catch(() => {}) // it may have been the listener who left
  }
}

parentPort?.on('message', speak)
