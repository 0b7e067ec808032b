import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Backend, startBackend } from '#/../backend/server'
import { duringNext } from '#/base/timing/testing'
import { openPhone } from '#/data/synced/testing'
import { UserVoiceToneRepository } from './UserVoiceToneRepository'
import { UserVoiceTones } from './UserVoiceTones'

let backend: Backend
beforeAll(async () => {
  backend = await startBackend()
})
afterAll(() => backend.close())

const open = async () => {
  const phone = await openPhone(backend)
  const learner = { subscribe: () => () => {} }
  const tones = new UserVoiceToneRepository(phone.repository, phone.clock)
  const voices = new UserVoiceTones(tones, learner, phone.preferences, phone.clock)
  const names = () => voices.state.voices.map(({ name }) => name)
  return { ...phone, tones, voices, names }
}
const url = 'https://example.com/me.m4a'

test('a voice is kept, renamed and deleted on all phones of its learner; without a learner nothing is kept', async () => {
  const phone = await open()
  expect(await phone.voices.add(url)).toBe(false)
  await phone.signIn()
  expect(await phone.voices.add(url)).toBe(true)
  expect(await phone.voices.add(url)).toBe(true) // the same sample is the same voice
  expect(phone.names()).toEqual(['My Voice'])
  expect(phone.voices.state.voices[0]?.id).toMatch(/^my_voice_\d+$/)

  const other = await open()
  await other.signIn(phone.deviceId)
  await other.voices.load()
  expect(other.names()).toEqual(['My Voice'])
  expect(await other.voices.rename(url, 'Deep')).toBe(true)
  expect(await other.voices.rename('https://example.com/none.m4a', 'Deep')).toBe(false)
  await phone.voices.load()
  expect(phone.names()).toEqual(['Deep'])
  expect(await phone.voices.remove(url)).toBe(true)
  expect(await phone.voices.remove(url)).toBe(false)
  expect(phone.voices.state).toEqual({ status: 'ready', voices: [] })
})

test('the voice of an earlier version is taken over once its learner is known', async () => {
  const phone = await open()
  const old = { cloned_voice_url: url, cloned_voice_key: 'my_voice_7', cloned_voice_display_name: 'Old' }
  for (const [key, value] of Object.entries(old)) phone.preferences.set(key, value)
  await phone.voices.load()
  expect(phone.preferences.get('cloned_voice_url')).toBe(url)
  await phone.signIn()
  await phone.voices.load()
  expect(phone.voices.state.voices).toEqual([{ id: 'my_voice_7', name: 'Old', url }])
  expect(phone.preferences.get('cloned_voice_url')).toBeUndefined()
})

test('the voice of an earlier version that is known already stays deleted', async () => {
  const phone = await open()
  await phone.signIn()
  await phone.voices.add(url)
  const old = { cloned_voice_url: url, cloned_voice_key: 'my_voice_7', cloned_voice_display_name: 'Old' }
  for (const [key, value] of Object.entries(old)) phone.preferences.set(key, value)
  await phone.voices.load()
  expect(phone.names()).toEqual(['My Voice'])
  await phone.voices.remove(url)
  await phone.voices.load()
  expect(phone.names()).toEqual([])
})

test('a voice that is made while those of other phones are on their way stands beside them', async () => {
  const [phone, other] = [await open(), await open()]
  await phone.signIn()
  await other.signIn(phone.deviceId)
  await other.clock.advance(1)
  await other.voices.add('https://example.com/other.m4a')
  duringNext(phone.tones, 'getUserVoiceTones', () => phone.voices.add(url))
  await phone.voices.load()
  expect(phone.voices.state.voices.map((voice) => voice.url)).toEqual(['https://example.com/other.m4a', url])
})
