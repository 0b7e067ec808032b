import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { VoiceSamples } from './VoiceSamples'

let samples: VoiceSamples
beforeEach(() => {
  samples = new VoiceSamples(mkdtempSync(join(tmpdir(), 'tavrino-samples-')))
})
afterEach(() => rmSync(samples.folder, { recursive: true }))

const save = (account: string, pitch: number) =>
  `https://example.com/assets-host/voice-samples/${samples.save(account, 'Me.M4A', new Uint8Array([1, pitch]), pitch)}`

test.each([
  [90, /^(Robert|Everett|Alexander)$/],
  [240, 'Emily'],
  [0, 'Abigail'],
])('a voice of %i vibrations is read by %s', (pitch, expected) => {
  expect(samples.findVoice('me', save('me', pitch))).toMatch(expected)
})

test('nobody reads with the sample of another learner, of a deleted one, or with none', () => {
  const deep = save('me', 90)
  expect(samples.findVoice('other', deep)).toBe('Abigail')
  expect(samples.findVoice('me', '../../me/90-a')).toBe('Abigail')
  expect(samples.findVoice('me', 'Adam')).toBe('Adam')
  samples.forget('me')
  expect(samples.findVoice('me', deep)).toBe('Abigail')
})

test('a sample goes some days after its voice, and not when the voices can’t be asked for', async () => {
  const [kept, deleted] = [save('me', 90), save('me', 100)]
  const later = Date.now() + 8 * 24 * 60 * 60 * 1000
  const hosted = { ask: async (path: string) => (path.includes('90-') ? [{ id: 1 }] : []) }
  const away = { ask: () => Promise.reject(new Error('away')) }
  await samples.removeUnused(hosted)
  await samples.removeUnused(away, later).catch(() => {})
  expect(samples.findVoice('me', deleted)).not.toBe('Abigail')
  await samples.removeUnused(hosted, later)
  expect([samples.findVoice('me', kept), samples.findVoice('me', deleted)]).toEqual([
    expect.not.stringMatching('Abigail'),
    'Abigail',
  ])
})
