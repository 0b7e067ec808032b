import { expect, test } from 'vitest'
import { Accounts } from '../accounts/Accounts'
import { openTestFiles } from '../testing'
import { VoiceSamples } from './VoiceSamples'

async function open() {
  const { db, files } = await openTestFiles()
  const samples = new VoiceSamples(files)
  const accounts = new Accounts(db)
  const me = await accounts.ofDevice('me')
  const save = async (pitch: number) => {
    const place = await samples.save(me.id, 'Me.M4A', new Uint8Array([1, pitch]), pitch)
    return `https://example.com/assets-host/voice-samples/${place}`
  }
  return { samples, accounts, me, save }
}

test.each([
  [90, /^(Robert|Everett|Alexander)$/],
  [240, 'Emily'],
  [0, 'Abigail'],
])('a voice of %i vibrations is read by %s', async (pitch, expected) => {
  const { samples, me, save } = await open()
  expect(await samples.findVoice(me.id, await save(pitch))).toMatch(expected)
})

test('nobody reads with the sample of another learner, of a deleted one, or with none', async () => {
  const { samples, accounts, me, save } = await open()
  const deep = await save(90)
  expect(await samples.findVoice('other', deep)).toBe('Abigail')
  expect(await samples.findVoice(me.id, `../../${me.id}/90-a`)).toBe('Abigail')
  expect(await samples.findVoice(me.id, 'Adam')).toBe('Adam')
  await accounts.remove(me)
  expect(await samples.findVoice(me.id, deep)).toBe('Abigail')
})

test('a sample goes some days after its voice, and not when the voices can’t be asked for', async () => {
  const { samples, me, save } = await open()
  const [kept, deleted] = [await save(90), await save(100)]
  const later = Date.now() + 8 * 24 * 60 * 60 * 1000
  const hosted = { ask: async (path: string) => (path.includes('90-') ? [{ id: 1 }] : []) }
  const away = { ask: () => Promise.reject(new Error('away')) }
  await samples.removeUnused(hosted)
  await samples.removeUnused(away, later).catch(() => {})
  expect(await samples.findVoice(me.id, deleted)).not.toBe('Abigail')
  await samples.removeUnused(hosted, later)
  expect([await samples.findVoice(me.id, kept), await samples.findVoice(me.id, deleted)]).toEqual([
    expect.not.stringMatching('Abigail'),
    'Abigail',
  ])
})
