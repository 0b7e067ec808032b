import { expect, test } from 'vitest'
import { getUIVoicePlayState } from './getUIVoicePlayState'

test.each([
  ['its sound is fetched', 'BUFFERING', 'own', 'own', 'loading'],
  ['its sound is fetched while another one is still held', 'BUFFERING', 'own', 'other', 'loading'],
  ['its sound is there', 'BUFFERED', 'own', 'own', 'playing'],
  ['it sounds', 'PLAYING', 'own', 'own', 'playing'],
  ['it was replaced', 'PLAYING', 'own', 'other', 'prepared'],
  ['another one is fetched', 'BUFFERING', 'other', 'other', 'prepared'],
  ['it pauses', 'PAUSED', 'own', 'own', 'prepared'],
  ['it failed', 'ERROR', 'own', null, 'prepared'],
])('a pronunciation button while %s', (_, state, sourceKey, currentSourceKey, look) => {
  expect(getUIVoicePlayState({ state, sourceKey, currentSourceKey }, 'own')).toBe(look)
})
