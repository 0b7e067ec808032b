import { expect, test } from 'vitest'
import { generateMd5 } from '#/base/digests'
import { generateCacheFilePath, generateTemporaryFilePath } from './cachePaths'

const [song, whole] = [generateMd5('music/song'), generateMd5('music/song.mp3')]

test.each([
  [generateCacheFilePath('music/song.mp3'), `documents/${song}.mp3`],
  [generateCacheFilePath('music/song'), `documents/${song}.mp3`],
  [generateCacheFilePath('music/song.mp3', { fileMimeType: 'audio/mpeg' }), `documents/${whole}.mpeg`],
  [generateCacheFilePath('music/song.mp3', { fileMimeType: 'voice/ogg' }), `documents/${whole}.aac`],
  [generateCacheFilePath('music/song', { cacheDirectory: 'article/7/' }), `documents/article/7/${song}.mp3`],
  [generateTemporaryFilePath('https://a.example/x/film.mp4', 'video/mp4'), `temp/${generateMd5('film')}.mp4`],
  [generateTemporaryFilePath('voice', 'voice/ogg'), `temp/${generateMd5('voice')}.aac`],
  [generateTemporaryFilePath('voice', 'audio/ogg'), `temp/${generateMd5('voice')}.ogg`],
  [generateTemporaryFilePath('voice', 'audio/ogg', 'audio/ogg'), `temp/${generateMd5('voice')}.aac`],
])('%s', (path, expected) => {
  expect(path).toBe(expected)
})
