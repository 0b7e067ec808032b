import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { serverConfigSchema } from '#/model/config/ServerConfig'
import { MediaFileCheck } from './MediaFileCheck'

const serverConfig = parse(serverConfigSchema, { audioUrl: '', supportAudioMaxLength: 1024 ** 2 })
const localizations = { state: { sprintf: (key: string, ...values: unknown[]) => [key, ...values].join('|') } }

test.each([
  ['song.MP3', 5000, 1, undefined],
  ['song.mp3', 50, undefined, undefined],
  ['song.mp3', 49, 1, 'Audio file data error'],
  ['song.mp3', 1024 ** 2 + 1, 1, 'Audio file size exceeds limit (%sMB)|1'],
  ['song.mp3', 5000, 60, 'Audio file may be corrupted or silent, please select another file'],
  ['film.mkv', 5000, undefined, undefined],
  ['film.mkv', 3, undefined, 'Video file data error'],
  ['notes.txt', 5000, undefined, /^Unsupported file format.*\|mp3,wav,m4a,wma,aac\|mp4,/],
  ['mp3', 5000, undefined, /^Unsupported/],
])('%s of %i bytes and %s seconds: %s', async (name, size, duration, message) => {
  const check = new MediaFileCheck({ serverConfig }, localizations, async () => duration)
  const answer = await check.checkFileValidity(new File([new Uint8Array(size)], name))
  if (message === undefined) expect(answer).toBeUndefined()
  else expect(answer).toMatch(message)
})
