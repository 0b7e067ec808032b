import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { FakeShortSounds } from '#/platform/ShortSounds'
import { TypingAudioService } from './TypingAudioService'

test('clicks and chimes can be switched off, here or on another device; a mistake always beeps', async () => {
  const preferences = new FakePreferences()
  const sounds = new FakeShortSounds()
  const audio = new TypingAudioService(preferences, sounds)
  const playAll = async () => {
    audio.playKeySound()
    audio.playWordChangeSound()
    await audio.playErrorSound()
    return sounds.played.splice(0).map((address) => address.replace('/assets/audio/', ''))
  }
  expect(await playAll()).toEqual(['key_press.wav', 'correct.wav', 'beep.wav'])
  audio.change({ keySoundEnabled: false })
  expect(await playAll()).toEqual(['correct.wav', 'beep.wav'])
  preferences.set('typing_word_change_sound_enabled', 'false') // as the settings of the account come in
  expect(await playAll()).toEqual(['beep.wav'])
  expect(new TypingAudioService(preferences, sounds).state).toEqual({
    keySoundEnabled: false,
    wordChangeSoundEnabled: false,
  })
})
