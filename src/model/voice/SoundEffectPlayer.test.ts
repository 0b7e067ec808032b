import { expect, test } from 'vitest'
import { SoundEffectPlayer } from './SoundEffectPlayer'

test('an answer that comes while another is heard makes no sound; one after it does', async () => {
  const played: string[] = []
  const ends: (() => void)[] = []
  const player = new SoundEffectPlayer({
    play(address) {
      played.push(address)
      return new Promise((resolve, reject) => ends.push(played.length === 1 ? resolve : reject))
    },
  })
  const first = player.playCorrectSound()
  await player.playWrongSound()
  ends[0]?.()
  await first
  const failing = player.playWrongSound()
  ends[1]?.()
  await failing
  void player.playCorrectSound()
  expect(played.map((address) => address.slice(14))).toEqual([
    'correct_sound.mp3',
    'wrong_sound.mp3',
    'correct_sound.mp3',
  ])
})
