// Makes the app's short sounds, in public/assets/: `npx tsx scripts/sounds.ts`.
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { createMp3Encoder } from 'wasm-media-encoders'

const rate = 32_000

/** The same for every run, so that a built file changes only with its recipe. */
let seed = 1
const noise = () => {
  seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0
  return seed / 2 ** 31 - 1
}
const tone = (seconds: number, hertz: number) => Math.sin(2 * Math.PI * hertz * seconds)
/** Falls to a thousandth in the given time. */
const fade = (seconds: number, length: number) => (seconds < 0 ? 0 : 10 ** ((-3 * seconds) / length))

/** A struck bar: its overtones are no multiples of the first one, and die sooner. */
const bell = (seconds: number, hertz: number, length: number) =>
  tone(seconds, hertz) * fade(seconds, length) +
  0.25 * tone(seconds, hertz * 2.76) * fade(seconds, length / 3) +
  0.1 * tone(seconds, hertz * 5.4) * fade(seconds, length / 8)

/** What is heard at a time, from -1 to 1. */
const sounds: Record<string, { length: number; at: (seconds: number) => number }> = {
  // The key's clack and the desk under it.
  'audio/key_press.wav': {
    length: 0.045,
    at: (seconds) =>
      0.22 * noise() * fade(seconds, 0.009) +
      0.2 * tone(seconds, 2100) * fade(seconds, 0.014) +
      0.32 * tone(seconds, 190) * fade(seconds, 0.04),
  },
  // A fourth upwards.
  'audio/correct.wav': {
    length: 0.55,
    at: (seconds) => 0.2 * bell(seconds, 1318.5, 0.4) + 0.24 * bell(seconds - 0.085, 1760, 0.46),
  },
  // Low and soft: a mistake is no alarm.
  'audio/beep.wav': {
    length: 0.17,
    at: (seconds) =>
      Math.min(1, (0.17 - seconds) / 0.05) *
      (0.3 * tone(seconds, 233) + 0.12 * tone(seconds, 466) + 0.06 * tone(seconds, 699)),
  },
  // A right answer: up a chord.
  'voice/correct_sound.mp3': {
    length: 0.9,
    at: (seconds) =>
      0.17 * bell(seconds, 1046.5, 0.5) +
      0.17 * bell(seconds - 0.09, 1318.5, 0.5) +
      0.2 * bell(seconds - 0.18, 1568, 0.7),
  },
  // A wrong one: a small step down, in wood.
  'voice/wrong_sound.mp3': {
    length: 0.5,
    at: (seconds) => 0.4 * bell(seconds, 311.1, 0.2) + 0.4 * bell(seconds - 0.13, 261.6, 0.32),
  },
}

function wave(samples: Float32Array): Uint8Array {
  const file = Buffer.alloc(44 + samples.length * 2)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + samples.length * 2, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20) // plain numbers
  file.writeUInt16LE(1, 22) // one channel
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples.length * 2, 40)
  samples.forEach((value, sample) => {
    file.writeInt16LE(Math.round(32767 * value), 44 + sample * 2)
  })
  return file
}

async function mp3(samples: Float32Array): Promise<Uint8Array> {
  const encoder = await createMp3Encoder()
  encoder.configure({ channels: 1, sampleRate: rate, bitrate: 64 })
  return Buffer.concat([encoder.encode([samples]).slice(), encoder.finalize()])
}

for (const [name, { length, at }] of Object.entries(sounds)) {
  const samples = Float32Array.from({ length: Math.round(length * rate) }, (_, sample) => {
    const seconds = sample / rate
    const start = Math.min(1, seconds / 0.0008) // from silence, or it cracks
    return Math.max(-1, Math.min(1, start * at(seconds)))
  })
  const file = join(import.meta.dirname, '../public/assets', name)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, name.endsWith('.mp3') ? await mp3(samples) : wave(samples))
}
