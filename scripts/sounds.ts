// Makes the short sounds of typing, in public/assets/audio/: `npx tsx scripts/sounds.ts`.
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const rate = 32_000
const folder = join(import.meta.dirname, '../public/assets/audio')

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
  key_press: {
    length: 0.045,
    at: (seconds) =>
      0.22 * noise() * fade(seconds, 0.009) +
      0.2 * tone(seconds, 2100) * fade(seconds, 0.014) +
      0.32 * tone(seconds, 190) * fade(seconds, 0.04),
  },
  // A fourth upwards.
  correct: {
    length: 0.55,
    at: (seconds) => 0.2 * bell(seconds, 1318.5, 0.4) + 0.24 * bell(seconds - 0.085, 1760, 0.46),
  },
  // Low and soft: a mistake is no alarm.
  beep: {
    length: 0.17,
    at: (seconds) =>
      Math.min(1, (0.17 - seconds) / 0.05) *
      (0.3 * tone(seconds, 233) + 0.12 * tone(seconds, 466) + 0.06 * tone(seconds, 699)),
  },
}

mkdirSync(folder, { recursive: true })
for (const [name, { length, at }] of Object.entries(sounds)) {
  const samples = Math.round(length * rate)
  const file = Buffer.alloc(44 + samples * 2)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + samples * 2, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20) // plain numbers
  file.writeUInt16LE(1, 22) // one channel
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples * 2, 40)
  for (let sample = 0; sample < samples; sample++) {
    const seconds = sample / rate
    const start = Math.min(1, seconds / 0.0008) // from silence, or it cracks
    file.writeInt16LE(Math.round(32767 * Math.max(-1, Math.min(1, start * at(seconds)))), 44 + sample * 2)
  }
  writeFileSync(join(folder, `${name}.wav`), file)
}
